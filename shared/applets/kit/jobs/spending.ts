import { pageUseSince } from '@quendal/kit/press-age'
import { RUN_BUTTON_LABELS, runSpendQuestion } from '@quendal/kit/run-button'
import { type AppletChannel, isStrangers, toAppletError } from '../../contract'
import type { AppletFrameContext } from '../frame/context'

export const SPEND_QUESTION = runSpendQuestion(['ai']) ?? 'This runs an AI step.'

/** Asks the person before a run of this job, where it costs them something. */
export async function agreesToSpend(
  { channel, confirmSpend, viewerPays }: AppletFrameContext,
  alias: string,
  label?: string,
): Promise<boolean> {
  if (!confirmSpend || viewerPays === false) return true
  try {
    return await confirmSpend({ question: SPEND_QUESTION, label: label || RUN_BUTTON_LABELS.confirm })
  } catch (thrown) {
    channel.reportError({ ...toAppletError(thrown), where: `job(${alias}).confirm` })
    return false
  }
}

/**
 * Whether what an applet's code does is the person's wish, and not the code's alone: they have used the page since the part
 * was drawn that does it. A stranger's code needs a press a moment ago.
 */
export async function isWished(channel: AppletChannel, drawnAt: number): Promise<boolean> {
  const use = pageUseSince(drawnAt)
  return use === 'now' || (use === 'before' && !(await isStrangers(channel)))
}
