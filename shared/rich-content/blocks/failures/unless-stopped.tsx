import { useInView } from '@quendal/kit/page-hooks'
import type { CSSProperties, ReactNode } from 'react'
import { useStartWatch } from './stopped-documents'
import { StoppedNotice } from './stopped-notice'

interface UnlessStoppedProps {
  /** The drawing or document as it was written. */
  readonly source: string
  readonly what: 'page' | 'picture'
  readonly className?: string
  readonly style?: CSSProperties
  readonly children: ReactNode
}

/**
 * Around what the engine draws from a text that anybody may have written. A drawing can take it for ever, and with it the
 * page, but only once: after that it waits for a press. It isn't there before it is seen, since the engine draws what is
 * further down only then, when nobody would watch any more.
 */
export function UnlessStopped({ className, style, ...watched }: UnlessStoppedProps) {
  const { ref, inView } = useInView()
  return (
    <span ref={ref} className={className} style={style}>
      {inView && <Watched {...watched} />}
    </span>
  )
}

function Watched({ source, what, children }: Pick<UnlessStoppedProps, 'source' | 'what' | 'children'>) {
  const { isAsking, isStopped, release } = useStartWatch(source, 0)
  if (isAsking) return null
  return isStopped ? <StoppedNotice what={what} onShow={release} /> : children
}
