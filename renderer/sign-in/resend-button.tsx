import type { Refusal } from '@quendal/bridges/contract'
import { useEffect, useState } from 'react'
import { useAttempt } from '../use-attempt'
import { SmallLink } from './form-parts'

const RESEND_AFTER_S = 60

/** What the code's form has to hear of each resend. */
export interface ResendNews {
  readonly refusal: Refusal
  /** The code before it is no longer good. */
  readonly newCode: boolean
}

interface ResendButtonProps {
  justMailed: boolean
  onResend(): Promise<Refusal>
  onNews(news: ResendNews): void
}

export function ResendButton({ justMailed, onResend, onNews }: ResendButtonProps) {
  const { busy, error, run } = useAttempt()
  const [wait, setWait] = useState(justMailed ? RESEND_AFTER_S : 0)
  const counting = wait > 0

  useEffect(() => {
    if (!counting) return
    const timer = setInterval(() => setWait((left) => Math.max(0, left - 1)), 1000)
    return () => clearInterval(timer)
  }, [counting])

  function resend(): void {
    onNews({ refusal: null, newCode: false })
    run(onResend, () => {
      setWait(RESEND_AFTER_S)
      onNews({ refusal: null, newCode: true })
    })
  }
  useEffect(() => {
    if (error !== null) onNews({ refusal: error, newCode: false })
  }, [onNews, error])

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
