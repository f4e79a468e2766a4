;; Tramas de Varko: dibujo de línea, origen, desplazamiento y trazos, en unidades de dibujo a escala 1
*LINEAS,Líneas a 45°
45, 0,0, 0,0.1
*CRUZADAS,Líneas cruzadas a 45°
45, 0,0, 0,0.1
135, 0,0, 0,0.1
*LADRILLO,Fábrica de ladrillo
0, 0,0, 0,0.08
90, 0,0, 0.08,0.12, 0.08,-0.08
*BALDOSA,Solado de baldosa de 30 × 30
0, 0,0, 0,0.3
90, 0,0, 0,0.3
*MADERA,Tablas de madera
0, 0,0, 0,0.1
90, 0,0, 0.1,0.6, 0.1,-0.1
*HORMIGON,Hormigón
45, 0,0, 0,0.15
45, 0.03,0, 0,0.15
*AISLANTE,Aislamiento
60, 0,0, 0,0.1, 0.1,-0.1
120, 0.05,0, 0,0.1, 0.1,-0.1
