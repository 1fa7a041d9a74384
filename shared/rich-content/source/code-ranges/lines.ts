/** The lines of a text. They end at line feeds only; a carriage return right before one belongs to the line's end. */
interface TextLines {
  readonly starts: readonly number[]
  /** Where each line's content ends. */
  readonly ends: readonly number[]
}

/** A text that ends with a line feed has an empty last line here. */
export function linesOf(text: string): TextLines {
  const starts = [0]
  const ends: number[] = []
  for (let at = text.indexOf('\n'); at !== -1; at = text.indexOf('\n', at + 1)) {
    ends.push(at > (starts.at(-1) ?? 0) && text[at - 1] === '\r' ? at - 1 : at)
    starts.push(at + 1)
  }
  ends.push(text.length)
  return { starts, ends }
}
