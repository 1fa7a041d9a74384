import type { Refusal } from '@quendal/bridges/contract'
import { useEffect, useState } from 'react'
import { useAttempt } from '../use-attempt'
import { SmallLink } from './form-parts'

const RESEND_AFTER_S = 60

export interface ResendButtonProps {
  onResend(): Promise<Refusal>
  onNote(note: Refusal): void
}

export function ResendButton({ onResend, onNote }: ResendButtonProps) {
  const { busy, error, run } = useAttempt()
  const [wait, setWait] = useState(RESEND_AFTER_S)
  const counting = wait > 0

  useEffect(() => {
    if (!counting) return
    const timer = setInterval(() => setWait((left) => Math.max(0, left - 1)), 1000)
    return () => clearInterval(timer)
  }, [counting])

  function resend(): void {
    run(onResend, () => setWait(RESEND_AFTER_S))
  }
  useEffect(() => onNote(error), [onNote, error])

  return (
    <SmallLink
      data-action="resend"
      data-wait={counting ? wait : undefined}
      disabled={counting}
      busy={busy}
      className="tabular-nums"
      onClick={resend}
    >
      {counting ? `Resend in ${wait}s` : 'Resend'}
    </SmallLink>
  )
}
