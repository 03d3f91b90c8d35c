/** A country as the owner of telephone numbers. */
export interface Country {
  /**
   * The Spanish name, which may hold spaces and accents, as in 'Islas Vírgenes de los Estados
   * Unidos'. Nothing here sorts by it: the list keeps the order of the table, so a new country has
   * to be written in its place there.
   */
  name: string;
  /** Two small letters. */
  country_code: string;
  /** "+506" */
  phone_code: string;
}

// Where several countries share a code, their people dial the rest of it as a part of the number.
const TABLE = `
cr 506 Costa Rica
af 93 Afganistán
al 355 Albania
de 49 Alemania
ad 376 Andorra
ao 244 Angola
ai 1 Anguila
ag 1 Antigua y Barbuda
sa 966 Arabia Saudita
dz 213 Argelia
ar 54 Argentina
am 374 Armenia
aw 297 Aruba
au 61 Australia
at 43 Austria
az 994 Azerbaiyán
bs 1 Bahamas
bh 973 Baréin
bd 880 Bangladés
bb 1 Barbados
be 32 Bélgica
bz 501 Belice
bj 229 Benín
bm 1 Bermudas
by 375 Bielorrusia
bo 591 Bolivia
ba 387 Bosnia y Herzegovina
bw 267 Botsuana
br 55 Brasil
bn 673 Brunéi
bg 359 Bulgaria
bf 226 Burkina Faso
bi 257 Burundi
bt 975 Bután
cv 238 Cabo Verde
kh 855 Camboya
cm 237 Camerún
ca 1 Canadá
qa 974 Catar
td 235 Chad
cl 56 Chile
cn 86 China
cy 357 Chipre
co 57 Colombia
km 269 Comoras
cg 242 Congo
kp 850 Corea del Norte
kr 82 Corea del Sur
ci 225 Costa de Marfil
hr 385 Croacia
cu 53 Cuba
cw 599 Curazao
dk 45 Dinamarca
dm 1 Dominica
ec 593 Ecuador
eg 20 Egipto
sv 503 El Salvador
ae 971 Emiratos Árabes Unidos
er 291 Eritrea
sk 421 Eslovaquia
si 386 Eslovenia
es 34 España
us 1 Estados Unidos
ee 372 Estonia
sz 268 Esuatini
et 251 Etiopía
ph 63 Filipinas
fi 358 Finlandia
fj 679 Fiyi
fr 33 Francia
ga 241 Gabón
gm 220 Gambia
ge 995 Georgia
gh 233 Ghana
gi 350 Gibraltar
gd 1 Granada
gr 30 Grecia
gl 299 Groenlandia
gp 590 Guadalupe
gu 1 Guam
gt 502 Guatemala
gf 594 Guayana Francesa
gn 224 Guinea
gq 240 Guinea Ecuatorial
gw 245 Guinea-Bisáu
gy 592 Guyana
ht 509 Haití
hn 504 Honduras
hk 852 Hong Kong
hu 36 Hungría
in 91 India
id 62 Indonesia
iq 964 Irak
ir 98 Irán
ie 353 Irlanda
is 354 Islandia
ky 1 Islas Caimán
mh 692 Islas Marshall
sb 677 Islas Salomón
tc 1 Islas Turcas y Caicos
vg 1 Islas Vírgenes Británicas
vi 1 Islas Vírgenes de los Estados Unidos
il 972 Israel
it 39 Italia
jm 1 Jamaica
jp 81 Japón
jo 962 Jordania
kz 7 Kazajistán
ke 254 Kenia
kg 996 Kirguistán
ki 686 Kiribati
xk 383 Kosovo
kw 965 Kuwait
la 856 Laos
ls 266 Lesoto
lv 371 Letonia
lb 961 Líbano
lr 231 Liberia
ly 218 Libia
li 423 Liechtenstein
lt 370 Lituania
lu 352 Luxemburgo
mo 853 Macao
mk 389 Macedonia del Norte
mg 261 Madagascar
my 60 Malasia
mw 265 Malaui
mv 960 Maldivas
ml 223 Malí
mt 356 Malta
ma 212 Marruecos
mq 596 Martinica
mu 230 Mauricio
mr 222 Mauritania
mx 52 México
fm 691 Micronesia
md 373 Moldavia
mc 377 Mónaco
mn 976 Mongolia
me 382 Montenegro
ms 1 Montserrat
mz 258 Mozambique
mm 95 Myanmar
na 264 Namibia
nr 674 Nauru
np 977 Nepal
ni 505 Nicaragua
ne 227 Níger
ng 234 Nigeria
no 47 Noruega
nc 687 Nueva Caledonia
nz 64 Nueva Zelanda
om 968 Omán
nl 31 Países Bajos
pk 92 Pakistán
pw 680 Palaos
ps 970 Palestina
pa 507 Panamá
pg 675 Papúa Nueva Guinea
py 595 Paraguay
pe 51 Perú
pf 689 Polinesia Francesa
pl 48 Polonia
pt 351 Portugal
pr 1 Puerto Rico
gb 44 Reino Unido
cf 236 República Centroafricana
cz 420 República Checa
cd 243 República Democrática del Congo
do 1 República Dominicana
re 262 Reunión
rw 250 Ruanda
ro 40 Rumania
ru 7 Rusia
ws 685 Samoa
kn 1 San Cristóbal y Nieves
sm 378 San Marino
vc 1 San Vicente y las Granadinas
lc 1 Santa Lucía
st 239 Santo Tomé y Príncipe
sn 221 Senegal
rs 381 Serbia
sc 248 Seychelles
sl 232 Sierra Leona
sg 65 Singapur
sx 1 Sint Maarten
sy 963 Siria
so 252 Somalia
lk 94 Sri Lanka
za 27 Sudáfrica
sd 249 Sudán
ss 211 Sudán del Sur
se 46 Suecia
ch 41 Suiza
sr 597 Surinam
th 66 Tailandia
tw 886 Taiwán
tz 255 Tanzania
tj 992 Tayikistán
tl 670 Timor Oriental
tg 228 Togo
to 676 Tonga
tt 1 Trinidad y Tobago
tn 216 Túnez
tm 993 Turkmenistán
tr 90 Turquía
tv 688 Tuvalu
ua 380 Ucrania
ug 256 Uganda
uy 598 Uruguay
uz 998 Uzbekistán
vu 678 Vanuatu
va 39 Vaticano
ve 58 Venezuela
vn 84 Vietnam
ye 967 Yemen
dj 253 Yibuti
zm 260 Zambia
zw 263 Zimbabue`;

/** The shop's own first, then by their names. */
export const COUNTRIES: readonly Country[] = TABLE.trim()
  .split('\n')
  .map((line) => {
    // Single spaces part the fields, and all from the third on is the name: 'cr 506 Costa Rica'
    // gives 'cr', '506' and the words 'Costa' and 'Rica'. A doubled space before the number would
    // leave the code empty and push the number into the name. The text is trimmed first because it
    // begins with a line break; without that the first entry would have no name and the code
    // '+undefined'.
    const [country_code, code, ...words] = line.split(' ');
    // The number stays text with a plus before it, '506' becoming '+506'. It can't serve as a key:
    // '+1' stands for Canadá as well as Estados Unidos, and '+7' for Kazajistán as well as Rusia,
    // so a country is told by its two letters. These must be small, as `flagOf` counts from 97,
    // the code of 'a': 'c' gives 2 and 'r' gives 17, while a capital would give a negative number
    // and no flag letter.
    return { name: words.join(' '), country_code, phone_code: `+${code}` };
  });

/**
 * Taken by position, so the line of Costa Rica has to stay at the top of the table: sorting it in
 * among the others would make Afganistán the home country. It is the same object as in the list,
 * not a copy, so comparing the two with `===` holds.
 */
export const HOME_COUNTRY = COUNTRIES[0];

/** Drawn by the device from two letters of their own. */
export const flagOf = ({ country_code }: Country): string =>
  String.fromCodePoint(...[...country_code].map((letter) => (letter.codePointAt(0) ?? 0) - 97 + 0x1f1e6));
