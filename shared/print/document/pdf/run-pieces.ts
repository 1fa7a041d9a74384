import type { PdfRun } from './pdf-node'

/** A part of a run's text. */
export interface RunPiece {
  readonly run: PdfRun
  readonly text: string
}

/** Runs of these pieces. Neighbours from one run become one again, unless they must stay apart. */
export function joinPieces(
  pieces: readonly RunPiece[],
  mayJoin: (before: RunPiece, after: RunPiece) => boolean = () => true,
): PdfRun[] {
  const runs: { run: PdfRun; texts: string[] }[] = []
  let before: RunPiece | undefined
  for (const piece of pieces) {
    const last = runs.at(-1)
    if (last && before && last.run === piece.run && mayJoin(before, piece)) last.texts.push(piece.text)
    else runs.push({ run: piece.run, texts: [piece.text] })
    before = piece
  }
  return runs.map(({ run, texts }) => ({ ...run, text: texts.join('') }))
}

export const textOfRuns = (runs: readonly PdfRun[]): string => runs.map(({ text }) => text).join('')
