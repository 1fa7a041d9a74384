import type { ComponentProps } from 'react'

/** An empty element that moves along the window's top edge once a wait takes a moment. */
export const BusyLine = (props: ComponentProps<'div'>) => (
  <div
    className="orvek-progress-indeterminate fixed start-0 top-0 z-20 h-0.5 bg-primary transition-opacity delay-300 starting:opacity-0"
    {...props}
  />
)
