// Openings and the names of their blocks.
#include "carpinteria.h"

#include <gtest/gtest.h>

TEST(Carpinteria, NamesAreRead) {
    const struct {
        const char *name;
        double width;
        const char *description;
    } cases[] = {
        {"VARKO_PU_12_70_30_725_90", 0.785, "Puerta: 1 hoja de 0.725 m."},
        {"VARKO_PU_21_70_30_625_90_625_90", 1.31, "Puerta: 2 hojas iguales de 0.625 m."},
        {"VARKO_PU_21_70_30_825_90_400_90", 1.285, "Puerta: 2 hojas de 0.825 - 0.400 m."},
        {"VARKO_PU_11_70_25_725_90_0_90", 0.775, "Puerta: 1 hoja de 0.725 m."}, // from the older format
        {"VARKO_PU_HUECO", 0, "Hueco"},
        {"", 0, "Hueco"},
        {"VARKO_HU_12000", 1.2, "Hueco: 1.200 m."},
        {"VARKO_HU_abc", 0, "Hueco: 0.000 m."},
        {"VARKO_VE_12_1200_2_50_20_250", 1.2, "Ventana: 1.200 m. sin vierteaguas / 2 hojas"},
        {"VARKO_VE_31_2000_3_50_20_250", 2, "Ventana: Ventanal de 2.000 m. / 3 hojas"},
        {"VARKO_VC_21_1200_2_50_20_250_3000_C", 1.2, "Ventana curva: 1.200 m. con vierteaguas / 2 hojas"},
        {"VARKO_AR_20_400_3_50_45", 1.335, "Armario: 3 hojas abatibles de 0.400 m."},
        {"VARKO_AR_11_600_2_50_45", 1.29, "Armario: 2 hojas correderas de 0.600 m."},
        {"VARKO_CU_MESA", 0, "Carpinteria: VARKO_CU_MESA"},
        // Damaged ones stop nothing
        {"VARKO_PU_1x_70_30_725_90", 0, "Puerta: VARKO_PU_1x_70_30_725_90"},
        {"VARKO_VE_11_1200", 0, "Ventana: VARKO_VE_11_1200"},
        {"VARKO_VE_11_1200_999999999_50_20_250", 0, "Ventana: VARKO_VE_11_1200_999999999_50_20_250"},
        {"VARKO_AR_", 0, "Armario: VARKO_AR_"},
    };
    for (const auto &c : cases) {
        EXPECT_NEAR(Largo(LeeCarpinteria(c.name)), c.width, 1e-9) << c.name;
        EXPECT_EQ(DescripcionCarpinteria(c.name), c.description);
    }
}

TEST(Carpinteria, NamesAreWrittenAsTheyAreRead) {
    for (const char *name :
         {"VARKO_PU_11_70_30_725_45", "VARKO_PU_22_70_30_600_90_300_45", "VARKO_PU_HUECO",
          "VARKO_VE_12_1200_2_50_20_250", "VARKO_VC_11_1200_2_50_20_250_3000_C", "VARKO_VC_11_1200_2_50_20_250_3000_X",
          "VARKO_AR_20_400_4_50_45", "VARKO_AR_11_600_2_50_45", "Mesa", "VARKO_PU_1x"})
        EXPECT_EQ(NombreBloque(LeeCarpinteria(name)), name);
    EXPECT_EQ(NombreBloque(Puerta{1, LadoMuro::Interior, 0.0726, 0.0304, 0.725, 90}), "VARKO_PU_11_73_30_725_90");
    const double half = 1.0755; // two equal pieces of a wall may differ in their last digits
    EXPECT_EQ(NombreBloque(Ventana{.largo = half - 1e-12}), NombreBloque(Ventana{.largo = half + 1e-12}));
}

TEST(Carpinteria, OlderKeysHaveTheUnitOfTheirPlan) {
    EXPECT_EQ(std::ranges::count(ClavesAntiguas("VARKO_VE_11_1000_2_50_20_250"), "VARKO_VE_11_3281_2_164_66_820"), 1);
}

TEST(Carpinteria, DoorsThatMeasureAlikeHaveOneKey) {
    EXPECT_EQ(NombrePuertaNormalizado("VARKO_PU_13_85_35_725_120"), "VARKO_PU_11_70_30_725_90");
    EXPECT_EQ(NombrePuertaNormalizado("VARKO_PU_23_85_35_725_120_400_45"), "VARKO_PU_21_70_30_725_90_400_90");
    for (const char *other : {"VARKO_PU_HUECO", "VARKO_VE_12_1200_2_50_20_250", "Mesa"})
        EXPECT_EQ(NombrePuertaNormalizado(other), other);
}
