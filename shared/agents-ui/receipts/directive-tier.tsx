import { DirectiveFenceProvider } from '@quendal/content-ir/directives'
import { DirectiveHostProvider, useDirectiveHost } from '@quendal/icons/directives'
import { type ReactNode, useMemo } from 'react'
import type { ApplyRequest } from '../directives/host'
import { KindDirectiveView } from '../directives/kind-directive-view'
import { useDirectiveLedger } from '../host/conversation-ledgers'
import { registerDirectiveTierRenderers } from './tier-renderers'

export interface DirectiveTierProps {
  content: string
  streaming?: boolean
  conversationId?: string | null
}

/**
 * Gives the cards inside what the conversation's ledger knows of applied directives, unless the host does so itself.
 */
function LedgerHost({ conversationId, children }: { conversationId: string | null; children: ReactNode }) {
  const host = useDirectiveHost()
  const ledger = useDirectiveLedger(conversationId)
  const applyState = host.applyState ? undefined : ledger?.applyState
  const version = ledger?.version
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new version makes a new host, so that cards ask again.
  const told = useMemo(
    () => applyState && { ...host, applyState: (request: ApplyRequest) => applyState(request) },
    [host, applyState, version],
  )
  return told ? <DirectiveHostProvider host={told}>{children}</DirectiveHostProvider> : children
}

/** A directive in an answer. */
export default function DirectiveTier({ content, streaming, conversationId = null }: DirectiveTierProps) {
  registerDirectiveTierRenderers()
  const fence = useMemo(() => ({ streaming: streaming === true, conversationId }), [streaming, conversationId])
  return (
    <LedgerHost conversationId={conversationId}>
      <DirectiveFenceProvider value={fence}>
        <KindDirectiveView {...{ content, streaming, conversationId }} />
      </DirectiveFenceProvider>
    </LedgerHost>
  )
}
