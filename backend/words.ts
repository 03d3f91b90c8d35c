const UNITS = (
  'CERO UNO DOS TRES CUATRO CINCO SEIS SIETE OCHO NUEVE DIEZ ONCE DOCE TRECE CATORCE QUINCE DIECISÉIS DIECISIETE ' +
  'DIECIOCHO DIECINUEVE VEINTE VEINTIUNO VEINTIDÓS VEINTITRÉS VEINTICUATRO VEINTICINCO VEINTISÉIS VEINTISIETE ' +
  'VEINTIOCHO VEINTINUEVE'
).split(' ');
const TENS = 'TREINTA CUARENTA CINCUENTA SESENTA SETENTA OCHENTA NOVENTA'.split(' ');
const HUNDREDS =
  'CIENTO DOSCIENTOS TRESCIENTOS CUATROCIENTOS QUINIENTOS SEISCIENTOS SETECIENTOS OCHOCIENTOS NOVECIENTOS'.split(' ');

/** Before a noun "uno" loses its end. */
const counted = (number: number): string => say(number).replace(/IUNO$/, 'IÚN').replace(/UNO$/, 'UN');

/** The parts of a number by what it is a multiple of, the largest first. */
function say(number: number): string {
  const rest = (size: number) => (number % size ? ` ${say(number % size)}` : '');
  if (number >= 1e6) {
    const millions = Math.floor(number / 1e6);
    return `${counted(millions)} ${millions === 1 ? 'MILLÓN' : 'MILLONES'}${rest(1e6)}`;
  }
  if (number >= 2000) return `${counted(Math.floor(number / 1000))} MIL${rest(1000)}`;
  if (number >= 1000) return `MIL${rest(1000)}`;
  if (number === 100) return 'CIEN';
  if (number > 100) return HUNDREDS[Math.floor(number / 100) - 1] + rest(100);
  if (number < 30) return UNITS[number];
  return TENS[Math.floor(number / 10) - 3] + (number % 10 ? ` Y ${UNITS[number % 10]}` : '');
}

/** An amount as a receipt says it in letters. */
export function inWords(amount: number): string {
  const cents = Math.round(amount * 100);
  const rest = cents % 100;
  return say(Math.floor(cents / 100)) + (rest ? ` CON ${String(rest).padStart(2, '0')}/100` : '');
}
