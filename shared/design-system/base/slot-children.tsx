import { Slot } from 'radix-ui'
import type { ReactNode } from 'react'
import { Fragment } from 'react'

const isNone = (adornment: ReactNode) => adornment === false || adornment == null

/** Puts adornments around a component's children so that, under `asChild`, its props still merge into the child. */
export function slotChildren(
  asChild: boolean | undefined,
  children: ReactNode,
  { before, after }: { before?: ReactNode; after?: ReactNode },
): ReactNode {
  if (isNone(before) && isNone(after)) return children
  if (!asChild) {
    return (
      <>
        {before}
        {children}
        {after}
      </>
    )
  }
  return [
    <Fragment key="before">{before}</Fragment>,
    <Slot.Slottable key="slot">{children}</Slot.Slottable>,
    <Fragment key="after">{after}</Fragment>,
  ]
}
