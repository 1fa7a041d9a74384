import { useId, useLayoutEffect, useState } from 'react'
import { useNoticeStack } from './context'
import type { DrawnGroup, NoticeStackStore } from './store'

/** The group that this banner draws: itself alone outside a stack. Nothing while it is dismissed, folded or grouped. */
export function useBannerPlace(
  stack: NoticeStackStore | null,
  key: string,
  onDismiss: (() => void) | undefined,
): DrawnGroup | undefined {
  const id = useId()
  const { drawn } = useNoticeStack(stack)
  const [dismissedKey, setDismissedKey] = useState<string>()

  // Two effects, so that a banner whose words change keeps its place in the stack.
  useLayoutEffect(() => stack?.set(id, key, onDismiss), [stack, id, key, onDismiss])
  useLayoutEffect(() => () => stack?.remove(id), [stack, id])

  if (stack) return drawn.get(id)
  if (dismissedKey === key) return undefined
  return {
    count: 1,
    dismissAll() {
      setDismissedKey(key)
      onDismiss?.()
    },
  }
}
