import { type MouseEvent, useMemo, useState, useSyncExternalStore } from 'react'
import { ButtonPresses } from './button-presses'
// A menu that the first half of a double press loads must still know the second as such.
import '@quendal/kit/presses/outdated-presses'
import '@quendal/kit/presses/held-keys'
import { swallowEvent } from '@quendal/kit/swallow-event'
import type { ActionPhase } from './phases'

export type PressAction<Target extends Element = HTMLElement> = (event: MouseEvent<Target>) => unknown

const atRest = () => undefined

/**
 * The press handler of every button. While the promise that the action answers is pending the phase is "busy" and
 * further presses are swallowed; then it is "done" or "failed" for a moment. A failure that nothing told is told.
 */
export function useActionClick<Target extends Element = HTMLElement>(
  action: PressAction<Target> | null | undefined,
  { takesEveryPress = false }: { readonly takesEveryPress?: boolean } = {},
): { phase: ActionPhase | undefined; onClick: ((event: MouseEvent<Target>) => void) | undefined } {
  const [presses] = useState(() => new ButtonPresses())
  const phase = useSyncExternalStore(presses.subscribe, presses.phase, atRest)

  const onClick = useMemo(() => {
    if (!action) return undefined
    return (event: MouseEvent<Target>) => {
      if (presses.locked && !takesEveryPress) swallowEvent(event)
      else presses.press(event.currentTarget, () => action(event))
    }
  }, [presses, action, takesEveryPress])

  return { phase, onClick }
}
