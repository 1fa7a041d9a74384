import { sharedContext } from '@quendal/kit/shared-context'
import { use, useEffect } from 'react'

/** Told what an artifact's text says as a person has left it: with their ticks, and without what they have taken out. */
type TellMarked = (written: string, marked: string) => void

/** For whoever copies, saves or prints the artifact with the text around it. */
export const MarkedTextContext = sharedContext<TellMarked | null>('@quendal/rich-content/marked-text', null)

export function useMarkedText(written: string | undefined, marked: string | undefined): void {
  const tell = use(MarkedTextContext)
  useEffect(() => {
    if (written !== undefined && marked !== undefined) tell?.(written, marked)
  }, [tell, written, marked])
}
