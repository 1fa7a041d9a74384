import { charsPerLine, lettersIn, splitIdentifier } from '../../graph-canvas/names/name-fit'

/** A word in pieces that each fit into a line. */
function brokenWord(word: string, perLine: number): readonly string[] {
  return splitIdentifier(word).flatMap((piece) => {
    if (lettersIn(piece) <= perLine) return [piece]
    const parts: string[] = []
    let part = ''
    let width = 0
    for (const letter of piece) {
      const letterWidth = lettersIn(letter)
      if (width + letterWidth > perLine && part) {
        parts.push(part)
        part = ''
        width = 0
      }
      part += letter
      width += letterWidth
    }
    return [...parts, part]
  })
}

/** The text in lines of at most that width, as far as that can be told without drawing it. */
export function wrapWords(text: string, width: number, fontSize: number): readonly string[] {
  const perLine = charsPerLine(width, fontSize)
  const lines: string[] = []
  for (const paragraph of text.split('\n')) {
    let line = ''
    for (const word of paragraph.split(/\s+/).filter(Boolean)) {
      for (const [index, piece] of brokenWord(word, perLine).entries()) {
        const joint = line && index === 0 ? ' ' : ''
        if (line && lettersIn(line) + joint.length + lettersIn(piece) > perLine) {
          lines.push(line)
          line = piece
        } else {
          line += joint + piece
        }
      }
    }
    if (line) lines.push(line)
  }
  return lines
}
