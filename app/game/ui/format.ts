/** "450 g", from 1 kg on "1.5 kg". */
export function fmtKg(kg: number): string {
  return kg < 1 ? `${Math.round(kg * 1000)} g` : `${kg.toFixed(1)} kg`;
}

/** "$ 1,250" */
export function fmtMoney(dollars: number): string {
  return `$ ${String(dollars).replace(/\B(?<!\.\d*)(?=(\d{3})+(?!\d))/g, ',')}`;
}

/** "4:05", from an hour on "1:04:05". */
export function fmtTime(seconds: number): string {
  const whole = Math.max(0, Math.round(seconds));
  const [h, m, s] = [Math.floor(whole / 3600), Math.floor(whole / 60) % 60, whole % 60];
  const two = (part: number) => String(part).padStart(2, '0');
  return h > 0 ? `${h}:${two(m)}:${two(s)}` : `${m}:${two(s)}`;
}

/** At most `decimals` decimals, without trailing zeros. */
export function fmtShort(value: number, decimals = 1): string {
  return String(Number(value.toFixed(decimals)));
}
