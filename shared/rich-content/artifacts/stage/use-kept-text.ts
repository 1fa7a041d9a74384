import { type BlockEdit, useBlockEdit } from '@quendal/rich-content/artifacts/fields'
import { useEffect, useState } from 'react'

const EDIT_PAUSE_MS = 1000

interface KeptText {
  readonly text: string
  readonly edit: BlockEdit | undefined
  /** The text under which the state is kept, and the one before it. */
  readonly kept: string
  readonly earlier: readonly string[]
  /** What the artifact itself has written last. */
  readonly written?: string
}

/**
 * The text under which the state of an artifact is kept. While somebody edits it, each letter would begin a state of its
 * own, so the state stays with the text before until there is a pause, and is then taken over.
 */
export function useKeptText(text: string) {
  const edit = useBlockEdit()
  const [now, setNow] = useState<KeptText>({ text, edit, kept: text, earlier: [] })
  if (now.text !== text || now.edit !== edit) {
    const isEdited = now.text === text || now.written === text || now.edit?.latest() === text
    setNow({ ...now, text, edit, ...(!isEdited && { kept: text, earlier: [] }) })
  }
  const isPending = now.kept !== now.text
  useEffect(() => {
    if (!isPending) return
    const timer = setTimeout(() => setNow((last) => ({ ...last, kept: text, earlier: [last.kept] })), EDIT_PAUSE_MS)
    return () => clearTimeout(timer)
  }, [isPending, text])
  return {
    kept: now.kept,
    earlier: now.earlier,
    tellWritten: (written: string) => setNow((last) => ({ ...last, written })),
  }
}
