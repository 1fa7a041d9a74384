const FENCED = /```(?:json)?([\s\S]*?)```/

/** Reads the JSON that the text is, or that stands in its first fence. Throws when there is none. */
export function parseFencedJson(source: string): unknown {
  const text = source.trim()
  // A text inside the value may hold a fence, too.
  const [, fenced = text] = (text.startsWith('{') ? null : FENCED.exec(text)) ?? []
  return JSON.parse(fenced.trim())
}
