import { isPlainRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { useRef, useState } from 'react'
import type { LeadReceipt } from '../../contract'
import { useFrame } from '../frame/context'

const NOT_SENT = 'The details could not be sent. Nothing was saved.'

/** Why a visitor's answers did not reach the applet's owner. */
class LeadError extends Error {
  override readonly name = 'LeadError'

  constructor(
    readonly code: 'lead_unsupported' | 'invalid_argument' | 'lead_refused',
    message: string,
  ) {
    super(message)
  }

  /** The same answers may go through later. */
  get retryable(): boolean {
    return this.code === 'lead_refused'
  }
}

interface State {
  readonly status: 'idle' | 'sending' | 'sent' | 'error'
  readonly error: LeadError | null
}

/** Sends a visitor's answers to the applet's owner. `send` throws a `LeadError`. */
export function useLead() {
  const { sendLead, leadMissing } = useFrame()
  const [state, setState] = useState<State>({ status: 'idle', error: null })
  const sending = useRef<Promise<LeadReceipt>>(undefined)

  async function deliver(answers: unknown): Promise<LeadReceipt> {
    if (!sendLead) {
      const missing = leadMissing || "This page cannot send to the Applet owner's lead form."
      throw new LeadError('lead_unsupported', missing)
    }
    if (!isPlainRecord(answers) || Object.keys(answers).length === 0) {
      throw new LeadError('invalid_argument', "useLead().send needs the visitor's answers, e.g. { name, email }.")
    }
    setState({ status: 'sending', error: null })
    const receipt = await sendLead(answers).catch((thrown) => {
      throw new LeadError('lead_refused', textFieldOf(thrown, 'message') || NOT_SENT)
    })
    if (!receipt.sent) throw new LeadError('lead_refused', receipt.message || NOT_SENT)
    return receipt
  }

  async function track(delivery: Promise<LeadReceipt>): Promise<LeadReceipt> {
    try {
      const receipt = await delivery
      setState({ status: 'sent', error: null })
      return receipt
    } catch (thrown) {
      setState({ status: 'error', error: thrown as LeadError })
      throw thrown
    } finally {
      sending.current = undefined
    }
  }

  /** A second press while the first is on its way sends nothing more. */
  function send(answers: Readonly<Record<string, unknown>>): Promise<LeadReceipt> {
    sending.current ??= track(deliver(answers))
    return sending.current
  }
  return { available: sendLead !== undefined, ...state, send }
}
