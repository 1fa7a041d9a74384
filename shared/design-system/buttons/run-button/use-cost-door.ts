import { useRef, useState } from 'react'

/** Reads what a run costs when somebody first asks, and only then. */
export function useCostDoor(read: (() => string | PromiseLike<string>) | undefined, fallback: string) {
  const [costNote, setCostNote] = useState<string>()
  const hasAsked = useRef(false)
  if (!read) return { costNote: fallback, onCostOpen: undefined }

  async function onCostOpen(): Promise<void> {
    if (hasAsked.current) return
    hasAsked.current = true
    try {
      setCostNote(await read?.())
    } catch {
      setCostNote(fallback)
    }
  }
  return { costNote, onCostOpen }
}
