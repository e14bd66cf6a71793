/** What a file or an answer holds. Windows' editors begin texts with a byte order mark, which `JSON.parse` refuses. */
export function parseJson(bytes: Uint8Array) {
  return JSON.parse(new TextDecoder().decode(bytes));
}
