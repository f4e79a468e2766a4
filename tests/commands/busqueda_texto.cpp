// Words are found in texts in any order, without regard to case and accents.
#include "consulta/busqueda_texto.h"

#include <gtest/gtest.h>

TEST(Busqueda, AllWordsInAnyOrder) {
    const struct {
        const char *wanted, *text;
        bool found;
    } cases[] = {{"camion", "El CAMIÓN rojo", true},
                 {"camión rojo", "Rojo el camion", true},
                 {"rojo azul", "rojo", false},
                 {"\"el cam\"", "EL CAMION", true},
                 {"\"el cam\"", "CAMION EL", false},
                 {"\"rojo\" azul", "AZUL ROJO", true},
                 {"", "rojo", false},
                 {"  ", "rojo", true},
                 {"\"sin cerrar", "aquí sin cerrar", true}};
    for (const auto &c : cases)
        EXPECT_EQ(BusquedaTexto(c.wanted).coincideTextoSinAcentos(c.text), c.found) << c.wanted << " in " << c.text;
    EXPECT_TRUE(BusquedaTexto(QString("a ").repeated(100)).coincideTextoSinAcentos("a"));
    EXPECT_TRUE(BusquedaTexto(QString("a ").repeated(101)).demasiadasPalabras());
}
