import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use, useMemo } from 'react'

/** The text that a block's views stand in, and the way to change it. */
export interface BlockEdit {
  /** As the block is drawn from it. */
  readonly source: string
  /** As it is now: what was written counts before it is drawn. */
  latest(): string
  /** Hands on the new text together with the one that it was made from. */
  write(text: string): void
}

interface Editing {
  readonly edit: BlockEdit | undefined
  readonly offered: boolean
}

const EditingContext = sharedContext<Editing>('@quendal/rich-content/block-editing', {
  edit: undefined,
  offered: false,
})

interface BlockEditProviderProps {
  source: string | null | undefined
  /** Without it the text can't be changed now. */
  replace?(before: string, after: string): void
  /** The text can be changed now or later, as when an answer has ended. */
  offered?: boolean
  children?: ReactNode
}

/** Around a block whose text can be changed by its views. */
export function BlockEditProvider({ source, replace, offered, children }: BlockEditProviderProps) {
  // One for each text that is drawn, also when an embedding makes a new `replace` with every draw.
  const now = useMemo(() => ({ text: source }), [source])
  const edit = useMemo(() => {
    if (typeof source !== 'string' || !replace) return undefined
    const latest = () => now.text ?? source
    const write = (text: string) => {
      replace(latest(), text)
      now.text = text
    }
    return { source, latest, write }
  }, [source, now, replace])
  const isOffered = offered ?? edit !== undefined
  const editing = useMemo(() => ({ edit, offered: isOffered }), [edit, isOffered])
  return <EditingContext value={editing}>{children}</EditingContext>
}

export const useBlockEdit = (): BlockEdit | undefined => use(EditingContext).edit

/** For a view of the block's code. Where nothing keeps it, an edit would be lost without a word. */
export const codeEditing = (edit: BlockEdit | undefined) => ({
  allowEdit: edit !== undefined,
  onCodeChange: edit?.write,
})

export const useBlockEditOffered = (): boolean => use(EditingContext).offered
