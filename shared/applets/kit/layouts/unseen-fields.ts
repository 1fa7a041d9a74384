import { watchIntersection } from '@quendal/kit/page-hooks'
import { outdatePresses } from '@quendal/kit/presses/outdated-presses'
import { type RefObject, useEffect, useState } from 'react'

/**
 * For a form in which somebody else has written: what stands in a field that was never in sight is not the person's answer. The
 * answered function shows the first such field of these names, and tells whether there was one.
 */
export function useUnseenFields(form: RefObject<Element | null>): (names: readonly string[]) => boolean {
  const [seen] = useState(() => new Set<string>())
  useEffect(() => {
    // A field can be higher than the window, so it counts from when its end was there.
    const ends = [...(form.current?.querySelectorAll<HTMLElement>('[data-applet-input-end]') ?? [])]
    const stops = ends.map((end) =>
      watchIntersection(end, '0px', (isInSight) => {
        if (isInSight) seen.add(end.dataset.appletInputEnd ?? '')
      }),
    )
    return () => {
      for (const stop of stops) stop()
    }
  }, [form, seen])
  return (names) => {
    const name = names.find((one) => !seen.has(one))
    const end = name !== undefined && form.current?.querySelector(`[data-applet-input-end="${CSS.escape(name)}"]`)
    if (!end) return false
    seen.add(name)
    end.scrollIntoView({ block: 'center' })
    end.parentElement?.querySelector<HTMLElement>('input, textarea, button')?.focus({ preventScroll: true })
    // Whoever pressed twice has not seen it yet.
    outdatePresses()
    return true
  }
}
