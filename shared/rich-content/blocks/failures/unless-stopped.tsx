import { cn } from '@quendal/design-system/cn'
import { useInView } from '@quendal/kit/page-hooks'
import { type ReactElement, useCallback } from 'react'
import { useStartWatch } from './stopped-documents'
import { StoppedNotice } from './stopped-notice'

interface UnlessStoppedProps {
  /** The drawing or document as it was written. */
  readonly source: string
  readonly what: 'page' | 'picture'
  /** One element. */
  readonly children: ReactElement
}

/**
 * Around what the engine draws from a text that anybody may have written. One that takes the engine for ever stops the page
 * only once: after that it waits for a press. It is watched anew when it comes into view, and transparent until then, since
 * the engine draws nothing that is transparent.
 */
export function UnlessStopped({ source, what, children }: UnlessStoppedProps) {
  const { ref, inView } = useInView()
  const watchContent = useCallback((around: Element | null) => ref(around?.firstElementChild ?? null), [ref])
  const { isAsking, isStopped, release } = useStartWatch(source, Number(inView))
  if (isAsking) return null
  if (isStopped) return <StoppedNotice what={what} onShow={release} />
  return (
    <span ref={watchContent} className={cn('contents', !inView && '*:opacity-0 print:*:opacity-100')}>
      {children}
    </span>
  )
}
