import { isWithinCodeBlock } from 'remend'

/** When the library closes what is open. */
export const LIBRARY = 20

export interface RepairHandler {
  readonly name: string
  /** Lower ones run first, those below `LIBRARY` before it. */
  readonly priority: number
  handle(text: string): string
}

export const lastLineStart = (text: string): number => text.lastIndexOf('\n') + 1

/** Where the last line ends that has words. Only a second line break would end its paragraph. */
export function openLineEnd(text: string): number {
  const start = lastLineStart(text)
  return start > 0 && /^[\s>]*$/.test(text.slice(start)) ? start - 1 : text.length
}

export const isInFence = (text: string, at: number): boolean => isWithinCodeBlock(text, at)

/** How many backticks have opened the code that the place lies in, as far as its line tells; 0 outside of code. */
export function openTicks(text: string, at: number): number {
  let ticks = 0
  for (const [run] of text.slice(lastLineStart(text.slice(0, at)), at).matchAll(/`+/g)) {
    if (ticks === 0) ticks = run.length
    else if (run.length === ticks) ticks = 0
  }
  return ticks
}

export const isInLineCode = (text: string, at: number): boolean => openTicks(text, at) !== 0

export const isInCode = (text: string, at: number): boolean => isInFence(text, at) || isInLineCode(text, at)
