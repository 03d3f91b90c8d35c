/**
 * What each kind of company sells. Read it as
 *   # category
 *   ## sub-category: brands
 *   item: kinds | sizes, each with its price factor | price with taxes | taxes in order | details
 * and every kind comes in every size of every brand. Details: "service", "kitchen" with its add-on groups,
 * "box N" is also sold by fractions, N of them in one, and "unit N" has another unit than pieces.
 */

const CARS =
  `Toyota Hilux, Toyota Corolla*.9, Toyota Yaris*.85, Hyundai Accent*.8, Hyundai Tucson*1.1, Nissan Frontier*1.05,
 Suzuki Jimny*.95, Kia Rio*.8, Mitsubishi L200*1.1, Isuzu D-Max*1.15, Honda CR-V*1.1, Daihatsu Bego*.9`.replace(
    /\n/g,
    '',
  );
/**
 * Goes into the sizes column, so each part is priced by phone: a screen at 32000 costs 76800 for
 * the S23 with its factor 2.4. The line break has to go because goodsOf reads one row per line,
 * and a break in here would cut the row in two.
 */
const PHONES = `Samsung A15, Samsung A35*1.3, Samsung S23*2.4, iPhone 11*1.6, iPhone 13*2.5, iPhone 15*3.4, Redmi 12*.9,
 Redmi Note 13*1.1, Motorola G54*.95, Motorola G84*1.2, Honor X8*.9, Huawei P30*1.2`.replace(/\n/g, '');
/**
 * Shared by the pipe rows of HARDWARE and WATER, so a new factor moves prices in both. At 13 times
 * the base, a 4" pipe listed at 2900 comes to 37700. Sizes are written as fractions because a
 * decimal comma would split them.
 */
const DIAMETERS = '1/2", 3/4"*1.4, 1"*2, 1 1/2"*3.1, 2"*4.2, 3"*8.5, 4"*13';

/**
 * Also the table for any edition that has none of its own. The row for Arroz shows how fast rows
 * multiply: 4 kinds, 3 sizes and 10 brands, five from its heading and five house brands, make 120
 * articles. Where the sizes column is empty, as for Copia de llave, its bars must stay, since
 * columns are told apart by position.
 */
const GENERAL = `
# Abarrotes
## Granos y pastas: La Carreta, Don Beto, El Trapiche, Tres Ríos, Sabana Verde
Arroz: grano entero, integral, económico 80 %, precocido | 900 g, 1.8 kg*1.95, 4 kg*4.1 | 1150 | 1
Frijoles: negros, rojos, blancos, tiernos | 400 g, 900 g*2.1, 1.8 kg*4 | 850 | 1
Pasta: espagueti, caracolito, tornillo, plumilla, cabello de ángel | 250 g, 500 g*1.9, 1 kg*3.6 | 520 | 1
Harina: de maíz, de trigo, de arroz, integral | 500 g, 1 kg*1.9, 2 kg*3.7 | 690 | 1
## Despensa: La Carreta, Doña Flor, El Trapiche, Puro Campo, Cosecha Real
Aceite: de soya, de girasol, de palma, de oliva | 500 ml, 750 ml*1.4, 1.5 L*2.7, 3 L*5.2 | 1390 | 1
Azúcar: blanca, morena, glas, sin refinar | 500 g, 1 kg*1.9, 2 kg*3.7 | 560 | 1
Sal: fina, gruesa, marina, con ajo | 250 g, 500 g*1.8, 1 kg*3.2 | 310 | 1
Atún: en agua, en aceite, con vegetales, con jalapeño | 105 g, 140 g*1.3, 280 g*2.4 | 890 | 1
Salsa: de tomate, inglesa, de soya, picante, rosada | 150 ml, 300 ml*1.8, 600 ml*3.3 | 760 | 13
Mermelada: de guayaba, de piña, de fresa, de mora | 240 g, 370 g*1.5, 500 g*1.9 | 1240 | 13
## Café y desayuno: Tres Volcanes, Cafetal de Altura, Tarrazal, Doña Flor, Amanecer
Café: molido tradicional, molido oscuro, en grano, descafeinado, con azúcar | 250 g, 340 g*1.3, 500 g*1.9, 1 kg*3.7 | 2150 | 1
Té: de manzanilla, verde, negro, de jengibre, de menta | 10 sobres, 20 sobres*1.8, 50 sobres*4 | 790 | 13
Cereal: de maíz, de avena, de chocolate, con frutas, integral | 150 g, 300 g*1.9, 500 g*3, 750 g*4.2 | 1250 | 13
Galletas: de soda, de avena, de vainilla, de chocolate, de coco | paquete, rollo*1.6, caja*4.1 | 450 | 13
# Frescos
## Lácteos y huevos: Monte Azul, La Pastora, Vaca Linda, Campo Alto
Leche: entera, semidescremada, descremada, deslactosada, en polvo | 500 ml, 1 L*1.8, 1.8 L*3.2 | 620 | 1
Yogurt: de fresa, natural, de melocotón, de mora, griego | 125 g, 200 g*1.5, 750 g*4.5 | 540 | 13
Queso: tierno, maduro, semiduro, crema, mozzarella | 200 g, 400 g*1.9, 1 kg*4.5 | 1690 | 1
Huevos: medianos, grandes, de pastoreo | cartón 30 | 2950 | 1 | box 30
## Carnes y embutidos: El Corral, La Granja, Don Chancho, Del Rancho
Salchichón: clásico, de pollo, ahumado, con queso | 250 g, 500 g*1.9, 1 kg*3.6 | 1180 | 13
Jamón: de pavo, de cerdo, ahumado, virginia | 200 g, 400 g*1.9, 1 kg*4.4 | 1590 | 13
Pollo: pechuga, muslo, entero, alitas | congelado kg | 2990 | 1 | unit 2
# Bebidas
## Refrescos y jugos: Río Celeste, Tropicana Tica, La Cascada, Burbuja, Pura Fruta
Refresco gaseoso: cola, naranja, uva, limón, jengibre, manzana | 355 ml, 600 ml*1.5, 1.5 L*2.6, 2.5 L*3.6 | 590 | 10+13
Jugo: de naranja, de piña, de manzana, de marañón, de guanábana | 250 ml, 500 ml*1.7, 1 L*2.9, 1.8 L*4.6 | 480 | 13
Agua: natural, con gas, saborizada limón, saborizada fresa | 350 ml, 600 ml*1.4, 1.5 L*2.2, 5 L*4.5 | 450 | 13
## Cervezas y licores: Quetzal Dorado, Puerto Viejo, Cerro Chato, Volcán
Cerveza: rubia, negra, roja, sin alcohol, artesanal | lata 355 ml, botella 350 ml*1.1, six pack*5.7 | 950 | 10+13
Cerveza por caja: rubia, roja | caja 24 latas | 20900 | 10+13 | box 24
Ron: blanco, añejo, dorado | 375 ml, 750 ml*1.9, 1 L*2.4 | 4900 | 10+13
# Cuidado personal
## Higiene: Suavé, Brisa Fresca, Flor de Caña Brava, Natura Tica, Dermaluna
Jabón de baño: de avena, antibacterial, de coco, de sábila, neutro | 110 g, 3 unidades*2.8, 6 unidades*5.3 | 620 | 13
Champú: anticaspa, de sábila, para rizos, para niños, 2 en 1 | 200 ml, 400 ml*1.8, 750 ml*3 | 1750 | 13
Desodorante: en barra, en crema, en aerosol, roll-on | 50 g, 90 g*1.6, 150 ml*2.1 | 1390 | 13
Pasta dental: con flúor, blanqueadora, para niños, de hierbas | 50 ml, 100 ml*1.8, 150 ml*2.5 | 790 | 13
Papel higiénico: doble hoja, triple hoja, económico | 4 rollos, 12 rollos*2.8, 24 rollos*5.3 | 1490 | 1
## Farmacia: Laboratorio Irazú, Farmatica, Genfar Sur, Biosalud
Acetaminofén: 500 mg, 650 mg, forte | caja 100 tabletas | 3900 | 2 | box 100
Ibuprofeno: 200 mg, 400 mg, 600 mg | caja 50 tabletas | 3100 | 2 | box 50
Suero oral: natural, de fresa, de coco, de manzana | 500 ml, 1 L*1.8 | 1250 | 2
Alcohol: en gel, líquido 70 %, con glicerina | 120 ml, 350 ml*2.2, 1 L*4.9 | 690 | 13
# Hogar
## Limpieza: Limpiecito, Brisa Fresca, Hogar Feliz, Espumol, Cristalina
Detergente: en polvo, líquido, para ropa de color, para bebé, con suavizante | 500 g, 1 kg*1.9, 2 kg*3.6, 5 kg*8.5 | 1150 | 13
Cloro: regular, con aroma a limón, en gel | 500 ml, 1 L*1.7, 3.8 L*5.2 | 520 | 13
Desinfectante: de lavanda, de pino, floral, cítrico, de bebé | 500 ml, 1 L*1.7, 3.8 L*5.4 | 790 | 13
Lavaplatos: en crema, líquido limón, líquido naranja | 200 g, 425 g*1.9, 850 g*3.4 | 690 | 13
Escoba: suave, de fibra, para exterior | pequeña, mediana*1.3, grande*1.6 | 1890 | 13
## Cocina y mesa: Hogar Feliz, Fogón, La Vajilla, Casa Linda
Olla: de aluminio, antiadherente, de acero, arrocera | 1.5 L, 3 L*1.6, 5 L*2.3, 8 L*3.2 | 7900 | 13
Vaso: de vidrio, plástico, térmico | 250 ml, 350 ml*1.3, 500 ml*1.6, juego de 6*5.2 | 890 | 13
Bolsas: para basura, para alimentos, con cierre | pequeñas 10, medianas 20*1.8, grandes 30*2.9 | 690 | 13
Bombillo LED: luz blanca, luz cálida, regulable | 7 W, 9 W*1.2, 12 W*1.5, 15 W*1.9 | 1290 | 13
Candela: blanca, de citronela, aromática | paquete 6, paquete 12*1.9 | 650 | 13
# Servicios
## En la tienda:
Entrega a domicilio: dentro del cantón, fuera del cantón | ordinaria, exprés*1.8 | 1500 | 13 | service
Toma de presión arterial: sencilla, con control mensual | | 1000 | 4 | service
Copia de llave: residencial, de candado, de vehículo | | 1800 | 13 | service
`;

/**
 * Parts use the list of cars as their sizes, so the car sets the price: brake pads at 18900 cost
 * 20790 for a Tucson, factor 1.1. Two kinds, 12 cars and 9 brands already make 216 articles from
 * that one row. Labour stands under a heading without brands and is multiplied by kind and size
 * alone, so an oil change comes to four services, at 9000 or 11700.
 */
const WORKSHOP = `
# Frenos y suspensión
## Frenos: Frenomax, Parada Segura, Nakata Sur, Originales
Pastillas de freno: delanteras, traseras | ${CARS} | 18900 | 13
Disco de freno: delantero, trasero ventilado | ${CARS} | 32500 | 13
Líquido de frenos: DOT 3, DOT 4 | 354 ml, 946 ml*2.3 | 3100 | 13
## Suspensión: Caminos, Nakata Sur, Originales
Amortiguador: delantero, trasero, a gas | ${CARS} | 41900 | 13
Rótula: superior, inferior | ${CARS} | 14500 | 13
# Motor
## Afinamiento: Motorex Sur, Chispa, Originales, Filtrotec
Filtro: de aceite, de aire, de gasolina, de cabina | ${CARS} | 6900 | 13
Bujía: de cobre, de platino, de iridio | ${CARS} | 3900 | 13
Faja: de tiempo, de accesorios | ${CARS} | 16900 | 13
## Lubricantes: Motorex Sur, Cumbre, Tico Lub
Aceite de motor: 10W-30, 15W-40, 20W-50, 5W-30 sintético | 946 ml, galón*3.8, cubeta*17 | 5200 | 13
Aceite de transmisión: ATF, 75W-90, 80W-90 | 946 ml, galón*3.7 | 6100 | 13
# Mano de obra
## Mecánica:
Cambio de aceite: gasolina, diésel | sedán, 4x4*1.3 | 9000 | 13 | service
Tramado y balanceo: dos llantas, cuatro llantas | sedán, 4x4*1.3 | 15000 | 13 | service
Revisión general: básica, completa, antes de la inspección | sedán, 4x4*1.3 | 18000 | 13 | service
Cambio de frenos: delanteros, traseros | sedán, 4x4*1.4 | 14000 | 13 | service
`;

/**
 * A factor may lie below 1: a consultation costs 28000 the first time and 22400 as a follow-up.
 * Sizes without a factor, such as S, M and L for gloves, all cost the base price. Strengths such
 * as 500 mg are written as kinds, not sizes, and so leave the price as it is.
 */
const CLINIC = `
# Consultas
## Medicina general:
Consulta: general, de control, a domicilio, pediátrica, ginecológica, dermatológica | primera vez, seguimiento*.8 | 28000 | 4 | service
Certificado médico: laboral, para licencia, escolar | | 20000 | 4 | service
Procedimiento: sutura, curación, inyección, nebulización, electrocardiograma | sencillo, complejo*1.7 | 12000 | 4 | service
# Medicamentos
## Tabletas: Laboratorio Irazú, Farmatica, Genfar Sur, Biosalud, Medisol
Acetaminofén: 500 mg, 650 mg, 1 g | caja 20, caja 100*4.2 | 1200 | 2 | box 20
Amoxicilina: 250 mg, 500 mg, 875 mg | caja 21, caja 50*2.2 | 4900 | 2
Loratadina: 5 mg, 10 mg | caja 10, caja 30*2.6 | 1900 | 2
Losartán: 25 mg, 50 mg, 100 mg | caja 30, caja 60*1.9 | 6200 | 2
Metformina: 500 mg, 850 mg, 1 g | caja 30, caja 60*1.9 | 4700 | 2
Omeprazol: 20 mg, 40 mg | caja 14, caja 28*1.9 | 3300 | 2
## Jarabes y cremas: Laboratorio Irazú, Farmatica, Dermaluna, Medisol
Jarabe: para la tos, expectorante, de acetaminofén, multivitamínico, antialérgico | 60 ml, 120 ml*1.8, 240 ml*3.2 | 2600 | 2
Crema: de hidrocortisona, de clotrimazol, humectante, de óxido de zinc, cicatrizante | 15 g, 30 g*1.8, 60 g*3.2 | 2900 | 2
# Insumos
## Curación: Medisol, Primeros Pasos, Vendatec
Gasa: estéril, de rollo, parafinada | 5 x 5 cm, 10 x 10 cm*1.6 | 600 | 13
Venda: elástica, de yeso, adhesiva, cohesiva | 5 cm, 10 cm*1.7, 15 cm*2.3 | 950 | 13
Guantes: de látex, de nitrilo, de vinilo | S, M, L | 5900 | 13 | box 50
`;

/**
 * The widest rows are those with the phones: Pantalla has 3 kinds, 12 phones and 8 brands, which
 * makes 288 articles. Adding a phone to PHONES therefore adds 24 more to this row alone.
 */
const ELECTRONICS = `
# Repuestos
## Pantallas y baterías: Originales, Premium, Genéricos
Pantalla: OLED, LCD, con marco | ${PHONES} | 32000 | 13
Batería: original, alta capacidad | ${PHONES} | 14500 | 13
Puerto de carga: completo, solo conector | ${PHONES} | 8900 | 13
Cámara: trasera, frontal, lente | ${PHONES} | 12500 | 13
# Accesorios
## Protección y carga: Voltio, Tecnotica, Blindaje, Conecta
Protector de pantalla: de vidrio, de hidrogel, de privacidad | ${PHONES} | 3500 | 13
Estuche: de silicón, rígido, con tarjetero, transparente | ${PHONES} | 5900 | 13
Cargador: de pared, de carro, inalámbrico | 20 W, 33 W*1.4, 65 W*2.2 | 7900 | 13
Cable: USB-C, Lightning, micro USB, HDMI | 1 m, 2 m*1.4, 3 m*1.8 | 3200 | 13
Audífonos: inalámbricos, de cable, deportivos | básicos, con estuche*1.8 | 8900 | 13
# Servicios técnicos
## Taller:
Diagnóstico: de celular, de computadora, de consola, de televisor | ordinario, exprés*1.6 | 5000 | 13 | service
Cambio de pantalla: de celular, de tableta, de computadora | | 15000 | 13 | service
Limpieza interna: de computadora, de consola, de celular mojado | | 18000 | 13 | service
Recuperación de datos: de disco, de celular, de memoria USB | hasta 64 GB, hasta 1 TB*2.5 | 35000 | 13 | service
`;

/**
 * No heading here names brands, so the house brands stay out too and a dish exists once for each
 * kind and size: Casado gives five articles. The numbers after "kitchen" become the modifiers, [1,
 * 2, 3] for Casado; a row without details, such as Batido, has none.
 */
const RESTAURANT = `
# Platos fuertes
## Casados y arroces:
Casado: con pollo, con res, con pescado, con chuleta, vegetariano | | 4200 | 13 | kitchen 1 2 3
Arroz: con pollo, con camarones, cantonés, con mariscos | pequeño, grande*1.5 | 3900 | 13 | kitchen 2 3
Chifrijo: tradicional, con aguacate, de mariscos | pequeño, grande*1.6 | 3200 | 13 | kitchen 3
## Carnes y mariscos:
Lomito: a la parrilla, en salsa de hongos, encebollado | 200 g, 300 g*1.4 | 8900 | 13 | kitchen 1 2 3
Pechuga: a la plancha, en salsa blanca, empanizada | | 5900 | 13 | kitchen 2 3
Filete de corvina: al ajillo, empanizado, a la plancha | | 7200 | 13 | kitchen 2 3
Ceviche: de corvina, de camarón, mixto, de piangua | pequeño, grande*1.7 | 3500 | 13 | kitchen 3
# Comida rápida
## Hamburguesas y tacos:
Hamburguesa: clásica, doble con queso, de pollo, vegetariana, con tocineta | sola, con papas*1.4 | 3300 | 13 | kitchen 1 3
Tacos: ticos, de carne mechada, de pollo, de pescado | 2 unidades, 4 unidades*1.8 | 1900 | 13 | kitchen 3
Papas: a la francesa, con queso, supremas | pequeñas, grandes*1.6 | 1500 | 13 | kitchen 3
Pizza: de jamón y queso, hawaiana, suprema, margarita, de pepperoni | personal, mediana*1.9, familiar*2.8 | 3900 | 13 | kitchen 3
# Desayunos
## Todo el día:
Gallo pinto: con huevo, con natilla, con queso frito, completo | | 2900 | 13 | kitchen 2 3
Tortilla: aliñada, con queso, de maíz con natilla | | 1700 | 13
Emparedado: de jamón, de pollo, de atún, vegetariano | frío, caliente*1.2 | 2200 | 13 | kitchen 3
# Bebidas
## Naturales y calientes:
Batido: de fresa, de mora, de guanábana, de cas, de papaya, de piña | en agua, en leche*1.2 | 1400 | 13
Café: negro, con leche, capuchino, chorreado | pequeño, grande*1.4 | 900 | 13
Refresco gaseoso: cola, naranja, limón, uva | 355 ml, 600 ml*1.5 | 1000 | 10+13
## Bar:
Cerveza: rubia, negra, roja, artesanal | botella, jarra*2.6 | 1600 | 10+13
Cóctel: margarita, mojito, piña colada, guaro sour, daiquiri | sencillo, doble*1.5 | 3500 | 10+13
# Postres
## De la casa:
Postre: tres leches, flan de coco, arroz con leche, cheesecake, churchill | | 1900 | 13
`;

/**
 * Sizes such as #2 or #14 do not clash with the headings, because goodsOf looks for the marks only
 * at the start of a line and wants a blank after them. Factors can be steep: paint at 5900 a quart
 * comes to 94400 for the bucket, factor 16.
 */
const HARDWARE = `
# Herramientas
## Manuales: Forjador, El Maestro, Truño, Acero Tico
Martillo: de uña, de bola, de hule, carpintero | 8 oz, 16 oz*1.4, 20 oz*1.7 | 4900 | 13
Desatornillador: plano, phillips, de estría, de golpe | 3", 4"*1.2, 6"*1.5, 8"*1.8 | 1400 | 13
Alicate: universal, de corte, de presión, pelacables | 6", 8"*1.3, 10"*1.7 | 3900 | 13
Llave: corofija, francesa, allen, de tubo | 8 mm, 10 mm*1.1, 13 mm*1.3, 17 mm*1.6, 19 mm*1.8 | 1900 | 13
Serrucho: para madera, para poda, para metal | 16", 20"*1.3, 24"*1.5 | 5200 | 13
## Eléctricas: Forjador, Rotomax, El Maestro
Taladro: de percusión, inalámbrico, de banco | 500 W, 750 W*1.5, 1000 W*2.1 | 28900 | 13
Esmeriladora: angular, recta | 4 1/2", 7"*1.7, 9"*2.2 | 26500 | 13
# Construcción
## Obra gris: Cementos del Valle, Piedra Azul, Obra Firme
Cemento: de uso general, para acabado, blanco | saco 25 kg, saco 50 kg*1.9 | 4150 | 13
Mortero: para pega, para repello, impermeable | saco 20 kg, saco 40 kg*1.9 | 3350 | 13
Varilla: lisa, corrugada grado 40, corrugada grado 60 | #2, #3*1.8, #4*3.1, #5*4.9 | 1650 | 13
Lámina: de zinc, esmaltada, traslúcida, de fibrocemento | 1.83 m, 2.44 m*1.3, 3.66 m*2 | 6900 | 13
## Pintura: Arcoíris, Colorín, Protektor, Muralla
Pintura: látex blanca, látex de color, de aceite, anticorrosiva, para techo | cuarto, galón*3.5, cubeta*16 | 5900 | 13
Brocha: de cerda, sintética, de esponja | 1", 2"*1.4, 3"*1.9, 4"*2.5 | 850 | 13
Rodillo: de felpa, para interiores, antigota | 4", 9"*1.8 | 1700 | 13
# Plomería
## Tubería: Tubotico, Aquaflex, Hidrocentro
Tubo PVC: SDR-26, SDR-17, sanitario | ${DIAMETERS} | 2900 | 13
Codo PVC: 90 grados, 45 grados, con rosca | ${DIAMETERS} | 220 | 13
Unión PVC: lisa, con rosca, universal | ${DIAMETERS} | 210 | 13
Llave de paso: de bola, de chorro, de manguera | ${DIAMETERS} | 2400 | 13
# Eléctrico
## Instalación: Voltio, Conecta, Luzca, Electrotica
Cable eléctrico: THHN, TSJ, dúplex | #14, #12*1.4, #10*2.1, #8*3.4, #6*5.2 | 390 | 13 | unit 3
Apagador: sencillo, doble, de tres vías, con tomacorriente | blanco, marfil, negro*1.2 | 1900 | 13
Bombillo LED: luz blanca, luz cálida, reflector | 9 W, 12 W*1.3, 15 W*1.6, 30 W*3.1 | 1290 | 13
# Fijación
## Clavos y tornillos: Acero Tico, El Maestro, Fijafácil
Tornillo: para gypsum, para madera, para techo, de carruaje | 1", 1 1/2"*1.2, 2"*1.5, 3"*2.1 | 2900 | 13 | box 100
Clavo: de acero, con cabeza, sin cabeza | 1", 2"*1.1, 3"*1.2, 4"*1.3 | 1450 | 13 | unit 2
`;

/**
 * Every row is a service and no heading names brands, so nothing here has fractions, add-ons or a
 * unit other than 1. An amended declaration shows a factor that lowers the price, from 25000 to
 * 17500.
 */
const INVOICING = `
# Contabilidad
## Mensual:
Contabilidad: de persona física, de sociedad, de condominio, de comercio | hasta 50 documentos, hasta 150 documentos*1.7, sin límite*2.8 | 45000 | 13 | service
Declaración: de IVA, de renta, informativa, de sociedades inactivas | ordinaria, rectificativa*.7 | 25000 | 13 | service
Planilla: mensual, quincenal, con aguinaldo | hasta 5 personas, hasta 20 personas*2.4 | 18000 | 13 | service
# Asesoría
## Por hora:
Asesoría: tributaria, financiera, laboral, de factura electrónica, de costos | en línea, en sitio*1.5 | 30000 | 13 | service
Capacitación: de hojas de cálculo, de facturación, de inventarios | individual, grupal*3.5 | 35000 | 13 | service
# Trámites
## Gestiones:
Inscripción: de sociedad, en Tributación, en la Caja, de marca | ordinaria, urgente*1.6 | 60000 | 13 | service
Certificación: de ingresos, de estados financieros, de capital | ordinaria, urgente*1.5 | 28000 | 13 | service
`;

/**
 * Services without brands stand beside materials with them. A new connection is multiplied by kind
 * and diameter alone, and at 1" costs 65000 * 2.2 = 143000, while Tubo PVC has 3 kinds, 7
 * diameters and 8 brands, 168 articles.
 */
const WATER = `
# Acueducto
## Servicios del agua:
Conexión nueva: domiciliar, comercial, preferencial | 1/2", 3/4"*1.5, 1"*2.2 | 65000 | 13 | service
Reconexión: por pago, por traslado, por reparación | | 8500 | 13 | service
Revisión de fuga: domiciliar, en red | diurna, nocturna*1.5 | 6000 | 13 | service
Carta de disponibilidad: para vivienda, para segregación, comercial | | 15000 | 13 | service
# Materiales
## Tubería y accesorios: Tubotico, Aquaflex, Hidrocentro
Tubo PVC: SDR-26, SDR-17, SDR-13.5 | ${DIAMETERS} | 2900 | 13
Accesorio PVC: codo, unión, tee, tapón, reducción | ${DIAMETERS} | 230 | 13
Válvula: de bola, de compuerta, check, de paso | ${DIAMETERS} | 3900 | 13
## Medición: Aquamide, Hidrocentro, Caudal
Hidrómetro: de chorro único, de chorro múltiple, ultrasónico | 1/2", 3/4"*1.4, 1"*2.1 | 18500 | 13
Caja de hidrómetro: de concreto, plástica, de hierro | sencilla, doble*1.7 | 9800 | 13
`;

/**
 * The base price belongs to the size without a factor, which need not come first: a wash at 6000
 * costs 3000 for a motorcycle, 6000 for a sedan and 11400 for a minibus. Repostería has no sizes
 * but stands under three brands, so its 4 kinds still make 32 articles with the house brands.
 */
const CAR_WASH = `
# Lavados
## Por vehículo:
Lavado: sencillo, completo, con cera, de motor, de chasis | moto*.5, sedán, SUV*1.3, pick-up*1.4, microbús*1.9 | 6000 | 13 | service
Pulido: de carrocería, de focos, de parabrisas | sedán, SUV*1.3, pick-up*1.4 | 25000 | 13 | service
Limpieza de tapicería: de tela, de cuero, de techo | sedán, SUV*1.3, microbús*2 | 30000 | 13 | service
# Productos
## Cuidado del vehículo: Brillocar, Cera Real, Espumol, Rodante
Cera: líquida, en pasta, cerámica, en aerosol | 250 ml, 500 ml*1.8, 1 L*3.2 | 4200 | 13
Champú para auto: con cera, neutro, espumante | 500 ml, 1 L*1.8, galón*5.5 | 2900 | 13
Abrillantador: de llantas, de tablero, de cuero, de plásticos | 250 ml, 500 ml*1.8 | 3300 | 13
Aromatizante: de vainilla, de carro nuevo, de lavanda, de cereza, de pino | de colgar, en aerosol*2.1, en gel*2.6 | 1200 | 13
Paño: de microfibra, de gamuza, de secado | pequeño, mediano*1.4, grande*1.9 | 1500 | 13
# Cafetería
## Mientras espera: La Carreta, Tres Volcanes, Burbuja
Café: negro, con leche, capuchino | pequeño, grande*1.4 | 900 | 13
Refresco gaseoso: cola, naranja, limón | 355 ml, 600 ml*1.5 | 900 | 10+13
Repostería: de queso, de carne, de pollo, de piña | | 1200 | 13
`;

/**
 * Keyed by edition number, with gaps; goodsOf answers a number that is not here with GENERAL. A
 * table added here also shows up in EDITIONS.
 */
const TABLES: Record<number, string> = {
  0: GENERAL,
  1: WORKSHOP,
  3: CLINIC,
  5: ELECTRONICS,
  7: RESTAURANT,
  10: HARDWARE,
  11: INVOICING,
  12: WATER,
  16: CAR_WASH,
};

/** Sold in every aisle, beside the sub-category's own brands. */
const HOUSE_BRANDS = ['Del Barrio', 'Selecto', 'Ahorro Tico', 'Familiar', 'Buen Precio'];

/** One line of the tables: all that is sold under one name. */
export interface Goods {
  /**
   * Taken from the nearest "# " line above the row.
   */
  category: string;
  /**
   * Taken from the nearest "## " line above, without the colon and the brands.
   */
  subCategory: string;
  /**
   * The text before the first colon of the row, shared by all its kinds, sizes and brands.
   */
  name: string;
  /**
   * Has no stand-by value, unlike brands and sizes: a row with nothing after its colon would get
   * an empty list, and with it no combinations at all.
   */
  kinds: string[];
  /**
   * Never empty: a heading without brands gives one empty string, so that a loop over the brands
   * still runs once. Where there are brands, the house brands follow them.
   */
  brands: string[];
  /**
   * Never empty either; a row without sizes has a single one with no name and factor 1.
   */
  sizes: { name: string; factor: number }[];
  /**
   * With taxes, for the size whose factor is 1.
   */
  price: number;
  /**
   * Keeps the order of the column, so "10+13" becomes [10, 13].
   */
  taxes: number[];
  /**
   * True only when the details are exactly "service"; with another word beside it the row would
   * count as goods.
   */
  service: boolean;
  /** Groups of add-ons, by number. */
  modifiers: number[];
  /** Fractions in one box; 0 when it is not sold by fractions. */
  fractions: number;
  /**
   * 1, for pieces, unless the details name another.
   */
  unit: number;
}

/**
 * Drops empty pieces, so an empty column gives an empty list. goodsOf relies on this when it tests
 * the length of brands and sizes.
 */
const list = (text: string): string[] =>
  text
    .split(',')
    .map((piece) => piece.trim())
    .filter(Boolean);

/**
 * Reads the number after a word in the details: "box 30" gives 30 for "box" and 0 for "unit". The
 * 0 means the word is absent, which is why the unit falls back to 1 with ||.
 */
const detail = (details: string, name: string): number => Number(new RegExp(`${name} (\\d+)`).exec(details)?.[1] ?? 0);

/**
 * Reads the table of an edition from top to bottom and returns one entry for each item row, in
 * table order. The kinds, sizes and brands are only listed, not yet combined, and the price is not
 * yet multiplied by the factors. The text is parsed anew on each call, so the caller may change
 * what it gets without touching later results.
 */
export function goodsOf(edition: number): Goods[] {
  const goods: Goods[] = [];
  // These three carry the last headings down to the rows below them. A new category does not clear
  // the sub-category or its brands, so each "# " line needs a "## " line before its first row;
  // otherwise the rows would keep those of the category before.
  let category = '';
  let subCategory = '';
  let brands: string[] = [];
  // The trim removes the line breaks next to the backticks. A blank line in the middle of a table
  // would be taken for an item row and fail for want of columns.
  for (const line of (TABLES[edition] ?? GENERAL).trim().split('\n')) {
    // A category has no colon, which leaves "after" undefined; a sub-category must have one even
    // without brands, because list cannot take undefined. For item rows only the heading is used,
    // and their columns are cut from the whole line below.
    const [heading, after] = line.replace(/^#+ /, '').split(':', 2);
    if (line.startsWith('## ')) [subCategory, brands] = [heading, list(after)];
    else if (line.startsWith('# ')) category = heading;
    else {
      // Four columns are required and only the details may be left out. Trimming each one turns
      // the blank between two bars into an empty string.
      const [items, sizes, price, taxes, details = ''] = line.split('|').map((column) => column.trim());
      // The slice skips the name and its colon: from "Sal: fina, gruesa" it takes what follows the
      // fourth character, and list trims the rest into "fina" and "gruesa".
      goods.push({
        category,
        subCategory,
        name: heading,
        kinds: list(items.slice(heading.length + 1)),
        brands: brands.length ? [...brands, ...HOUSE_BRANDS] : [''],
        sizes: (list(sizes).length ? list(sizes) : ['']).map((size) => {
          // "galón*3.8" gives the name "galón" and 3.8, "*.9" is read as 0.9, and a size without a
          // star counts as 1.
          const [name, factor = '1'] = size.split('*');
          return { name, factor: Number(factor) };
        }),
        price: Number(price),
        taxes: taxes.split('+').map(Number),
        service: details === 'service',
        modifiers: details.startsWith('kitchen') ? details.split(' ').slice(1).map(Number) : [],
        fractions: detail(details, 'box'),
        unit: detail(details, 'unit') || 1,
      });
    }
  }
  return goods;
}

/**
 * Object keys are strings, hence the conversion. Whole-number keys come out in rising order
 * however they are written above: 0, 1, 3, 5, 7, 10, 11, 12, 16.
 */
export const EDITIONS = Object.keys(TABLES).map(Number);
