import { SteadySuspense } from '@quendal/kit/lazy'
import { type ReactNode, use, useState } from 'react'
import { hostLoaderSuspense } from './loader'

function HostGate({ children }: { children: ReactNode }) {
  const [pending] = useState(hostLoaderSuspense)
  if (pending) use(pending)
  return children
}

/** Waits for the host's loader, so that nothing is drawn first without the host and then anew. */
export function RichContentHostSuspense({ children, fallback }: { children?: ReactNode; fallback: ReactNode }) {
  return (
    <SteadySuspense
      fallback={
        // A span, since the text may stand in a paragraph.
        <span data-kind-loading="rich-content-host" className="contents">
          {fallback}
        </span>
      }
    >
      <HostGate>{children}</HostGate>
    </SteadySuspense>
  )
}
