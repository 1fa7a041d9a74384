/** The value that a JSON text holds; nothing (which no JSON text can hold) for any other text. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    // The error quotes the text, which may be a secret, and says nothing that a caller could act on.
    return undefined
  }
}
