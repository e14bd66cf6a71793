/** Japanese and Chinese input methods may write digits as wide as their letters. */
export function digitsOf(text: string, most?: number): string {
  const narrow = text.replace(/[０-９]/g, (digit) => String.fromCharCode(digit.charCodeAt(0) - 0xfee0));
  return narrow.replace(/\D/g, '').slice(0, most);
}
