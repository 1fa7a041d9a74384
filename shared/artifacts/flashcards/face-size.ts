/** Text sizes from the largest, each for sides shorter than so many characters. */
type Steps = readonly (readonly [shorterThan: number, classes: string])[]

const ONE_LINE: Steps = [
  [20, 'text-3xl md:text-4xl'],
  [40, 'text-2xl md:text-3xl'],
  [80, 'text-xl md:text-2xl'],
  [140, 'text-lg md:text-xl'],
  [220, 'text-base md:text-lg'],
  [320, 'text-sm md:text-base'],
  [Number.POSITIVE_INFINITY, 'text-xs md:text-sm'],
]

const MULTI_LINE: Steps = [
  [120, 'text-xl'],
  [200, 'text-lg'],
  [320, 'text-base'],
  [500, 'text-sm'],
  [Number.POSITIVE_INFINITY, 'text-xs'],
]

/** The longer the text, the smaller it is set. */
export function faceSize(text: string, isMultiLine: boolean): string {
  const steps = isMultiLine ? MULTI_LINE : ONE_LINE
  return steps.find(([shorterThan]) => text.length < shorterThan)?.[1] ?? ''
}
