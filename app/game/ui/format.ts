/** "450 g", from 1 kg on "1.5 kg". */
export function fmtKg(kg: number): string {
  return kg < 1 ? `${Math.round(kg * 1000)} g` : `${kg.toFixed(1)} kg`;
}

/** "$ 1,250" */
export function fmtMoney(dollars: number): string {
  return `$ ${String(dollars).replace(/\B(?<!\.\d*)(?=(\d{3})+(?!\d))/g, ',')}`;
}

/** Rounded to a whole number: "1,250". */
export function fmtWhole(value: number): string {
  return Math.round(value).toLocaleString('en-US');
}

/** Seconds as minutes: "2:05". */
export function fmtClock(seconds: number): string {
  const whole = Math.round(seconds);
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}

/** At most `decimals` decimals, without trailing zeros. */
export function fmtShort(value: number, decimals = 1): string {
  return String(Number(value.toFixed(decimals)));
}

/** Two decimals the German way: "12,50". */
export function fmt2(value: number): string {
  return value.toFixed(2).replace('.', ',');
}

/** "1,234.50" */
export function fmtCents(value: number): string {
  return value.toLocaleString('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 2 });
}
