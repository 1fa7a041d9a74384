// An answer can hold up a page so long that the page has to be ended. Its conversation would else be opened again with
// the app, and do the same each time.
import { toast } from '@quendal/kit/notify'
import { pageWindow } from '@quendal/kit/page-window'
import { useEffect } from 'react'
import type { JobRunRef, KeptJobRun } from '../../contract'
import type { AppletFrameContext } from '../frame/context'
import { readRecord } from '../frame/queries'

/** By then all of it is drawn, or the page stands still and does not get this far. */
const DRAWN_AFTER_MS = 5000

/** Ends the note on each conversation that this page has begun to open. */
const openings = new Map<string, () => void>()

interface Opening {
  readonly frame: AppletFrameContext
  readonly keepKey: string
  readonly run: KeptJobRun
  open(run: JobRunRef): unknown
}

/**
 * Whether the conversation may be shown again unasked. It is noted as being opened until it is drawn or the page is left;
 * only a page that was ended leaves the note behind. The person then chooses.
 */
export async function mayReopen({ frame: { jobRuns, ...frame }, keepKey, run, open }: Opening): Promise<boolean> {
  const { conversationId } = run
  if (!jobRuns || openings.has(conversationId)) return true
  const { id } = await readRecord(frame)
  const key = `${keepKey}/opening`
  function begin(): void {
    // Without room for the note, it opens all the same.
    const note = (done: boolean) => void jobRuns?.write(id, key, { ...run, done }).catch(() => {})
    const end = () => {
      pageWindow()?.removeEventListener('pagehide', end)
      note(true)
    }
    openings.set(conversationId, end)
    pageWindow()?.addEventListener('pagehide', end)
    note(false)
  }
  const last = await jobRuns.read(id, key)
  if (!last || last.done || last.conversationId !== conversationId) {
    begin()
    return true
  }
  toast.warning('Your last conversation was not opened', {
    description: 'This app had to be ended while it opened it.',
    id: `conversation:${conversationId}`,
    duration: Number.POSITIVE_INFINITY,
    action: {
      label: 'Open it',
      onClick() {
        begin()
        void open(run)
      },
    },
  })
  return false
}

/** To be called where the conversation is drawn. */
export function useOpened(conversationId: string | undefined): void {
  useEffect(() => {
    const end = conversationId === undefined ? undefined : openings.get(conversationId)
    const timer = end && setTimeout(end, DRAWN_AFTER_MS)
    return () => clearTimeout(timer)
  }, [conversationId])
}
