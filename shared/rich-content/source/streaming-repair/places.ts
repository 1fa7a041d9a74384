import { isWithinCodeBlock } from 'remend'

export interface RepairHandler {
  readonly name: string
  /** Lower ones run first. Those of the library lie between 0 and 75. */
  readonly priority: number
  handle(text: string): string
}

export const lastLineStart = (text: string): number => text.lastIndexOf('\n') + 1

export const isInFence = (text: string, at: number): boolean => isWithinCodeBlock(text, at)

/** Whether a code span is open there, as far as the line itself tells. */
export function isInLineCode(text: string, at: number): boolean {
  let ticks = 0
  for (let index = at - 1; index >= 0 && text[index] !== '\n'; index--) if (text[index] === '`') ticks++
  return ticks % 2 === 1
}

export const isInCode = (text: string, at: number): boolean => isInFence(text, at) || isInLineCode(text, at)
