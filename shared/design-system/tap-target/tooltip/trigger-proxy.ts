import { type DOMAttributes, type Ref, type RefObject, useImperativeHandle, useLayoutEffect } from 'react'

export type TriggerHandlers = Pick<
  DOMAttributes<HTMLElement>,
  'onPointerMove' | 'onPointerLeave' | 'onPointerDown' | 'onFocus' | 'onBlur' | 'onClick'
>

export interface TriggerMarks {
  'data-state'?: string
  'aria-describedby'?: string
}

interface TriggerProxyProps extends TriggerHandlers, TriggerMarks {
  ref?: Ref<HTMLElement | null>
  /** The trigger that is in the page already. */
  element: RefObject<HTMLElement | null>
  handlers: RefObject<TriggerHandlers | undefined>
  onMarks(marks: TriggerMarks): void
}

/**
 * What the real tooltip takes for its trigger. It draws nothing, and lends all that it is given to the element in
 * the page. Wrapping that element would make React replace it, under a press or with the focus on it.
 */
export function TriggerProxy({ ref, element, handlers, onMarks, ...lent }: TriggerProxyProps): null {
  const { 'data-state': state, 'aria-describedby': describedBy } = lent
  useImperativeHandle<HTMLElement | null, HTMLElement | null>(ref, () => element.current)
  useLayoutEffect(() => {
    handlers.current = lent
  })
  useLayoutEffect(
    () => onMarks({ 'data-state': state, 'aria-describedby': describedBy }),
    [onMarks, state, describedBy],
  )
  return null
}
