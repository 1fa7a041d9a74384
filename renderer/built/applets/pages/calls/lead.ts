import { isPlainRecord, textFieldOf } from '@quendal/kit/unknown-value'
import type { PageCallAnswer } from '../bridge/messages'
import type { PageSurroundings } from '../page'
import { answer, refuse } from './refuse'

const NOT_SENT = 'The details could not be sent. Nothing was saved.'

/** Sends a visitor's answers to the applet's owner. */
export async function leadCall(
  { sendLead, leadMissing }: PageSurroundings,
  [answers]: readonly unknown[],
): Promise<PageCallAnswer> {
  if (!sendLead) {
    return refuse('lead_unsupported', leadMissing || "This page cannot send to the Applet owner's lead form.")
  }
  if (!isPlainRecord(answers) || Object.keys(answers).length === 0) {
    return refuse('invalid_argument', "orvek.lead needs the visitor's answers, e.g. { name, email }.")
  }
  try {
    const { sent, state = null, message = null } = await sendLead(answers)
    return sent ? answer({ sent, state, message }) : refuse('lead_refused', message || NOT_SENT)
  } catch (thrown) {
    return refuse('lead_refused', textFieldOf(thrown, 'message') || NOT_SENT)
  }
}
