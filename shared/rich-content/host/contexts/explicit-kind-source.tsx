import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use } from 'react'

const ExplicitKindSourceContext = sharedContext('@quendal/rich-content/explicit-kind-source', false)

/** Around the source of a kind: what looks like a kind in there stays text. */
export function ExplicitKindSource({ children }: { children: ReactNode }) {
  return (
    <ExplicitKindSourceContext value={true}>
      <div data-kind-source="explicit" className="contents">
        {children}
      </div>
    </ExplicitKindSourceContext>
  )
}

export const useExplicitKindSource = (): boolean => use(ExplicitKindSourceContext)
