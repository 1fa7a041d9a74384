// What the sections fill their examples with.
import { Fragment, type ReactNode } from 'react'
import { Example } from './example'
import { useSwitches } from './switches'

/** 500 characters without a blank. */
export const LONG_NAME = 'Quarterly_'.repeat(50)

/** An action that takes a moment and ends well. */
export const work = (): Promise<void> => new Promise((resolve) => setTimeout(resolve, 700))

export const NUMBERS_TO_500 = Array.from({ length: 500 }, (_, index) => index + 1)

/** The example behind the switch "500 of it". */
export function FiveHundred({ draw, className }: { draw: (number: number) => ReactNode; className?: string }) {
  if (!useSwitches().many) return null
  return (
    <Example title="500 of it" className={className}>
      {NUMBERS_TO_500.map((number) => (
        <Fragment key={number}>{draw(number)}</Fragment>
      ))}
    </Example>
  )
}
