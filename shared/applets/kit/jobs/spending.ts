import { RUN_BUTTON_LABELS, runSpendQuestion } from '@quendal/kit/run-button'
import { toAppletError, trustIn } from '../../contract'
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
 * The same for a press on words that somebody else has written, or that stand among a stranger's. Those may say anything, so
 * whoever presses them need not know that it costs.
 */
export const agreesToPress = async (frame: AppletFrameContext, alias: string, label?: string): Promise<boolean> =>
  (await trustIn(frame.channel)).spend !== 'press' || agreesToSpend(frame, alias, label)

/** The same for what a layout's author has named. A layout that is drawn by code asks with each message. */
export const agreesToNamed = async (frame: AppletFrameContext, alias: string): Promise<boolean> =>
  frame.pageComponent !== undefined || agreesToPress(frame, alias)
