import { focusedElement, focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { type ComponentProps, useLayoutEffect, useRef } from 'react'

/**
 * Shows what a press has led to when its button has gone. It takes the focus, which would else fall to the page's top.
 */
export function AnswerRegion(props: ComponentProps<'div'>) {
  const ref = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (ref.current && !focusedElement()) focusInPlace(ref.current)
  }, [])
  return <div ref={ref} tabIndex={-1} {...props} />
}
