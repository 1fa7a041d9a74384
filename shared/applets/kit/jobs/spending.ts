import { wasPageUsedSince } from '@quendal/kit/presses/page-use'
import { RUN_BUTTON_LABELS, runSpendQuestion } from '@quendal/kit/run-button'
import { toAppletError, trustIn } from '../../contract'
import type { AppletFrameContext } from '../frame/context'

export const SPEND_QUESTION = runSpendQuestion(['ai']) ?? 'This runs an AI step.'

/** The same for a stranger's applet. Its author chooses the job, also one of the person's own organization, and may tell it what to do. */
export const strangersSpendQuestion = (payer = 'Your organization'): string =>
  `${SPEND_QUESTION} ${payer} pays for it. It may read and change what you may there, and this page's author could get the answer.`

type Spending = Pick<AppletFrameContext, 'channel' | 'confirmSpend' | 'viewerPays'>

/**
 * Asks the person before a run of this job, where it costs them something. No word of the question is the applet's: a button
 * that it called "Cancel" would spend beside the one that doesn't.
 */
export async function agreesToSpend({ channel, confirmSpend, viewerPays }: Spending, alias: string): Promise<boolean> {
  if (!confirmSpend || viewerPays === false) return true
  try {
    const isStrangers = (await trustIn(channel)).spend === 'press'
    const question = isStrangers ? strangersSpendQuestion() : SPEND_QUESTION
    return await confirmSpend({ question, label: RUN_BUTTON_LABELS.confirm })
  } catch (thrown) {
    channel.reportError({ ...toAppletError(thrown), where: `job(${alias}).confirm` })
    return false
  }
}

/**
 * The same for a press on words that somebody else has written. Those may say anything, so whoever presses them need not
 * know that it costs.
 */
export const agreesToPress = async (frame: Spending, alias: string): Promise<boolean> =>
  (await trustIn(frame.channel)).spend !== 'press' || agreesToSpend(frame, alias)

const isUsed = ({ channel }: Spending, drawnAt: number) => wasPageUsedSince(drawnAt, channel.openedAt?.())

/** The same for what the applet's code takes for a press. It may do so where nobody has pressed anything. */
export const agreesToCode = (frame: Spending, alias: string, drawnAt: number): Promise<boolean> =>
  (isUsed(frame, drawnAt) ? agreesToPress : agreesToSpend)(frame, alias)

/**
 * The same for a message. Whoever writes one to a stranger's applet knows to whom: no code of a stranger runs here, so the words
 * around the field are ours.
 */
export const agreesToMessage = async (frame: Spending, alias: string, drawnAt: number): Promise<boolean> =>
  isUsed(frame, drawnAt) || agreesToSpend(frame, alias)
