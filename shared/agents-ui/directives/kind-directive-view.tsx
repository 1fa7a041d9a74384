import { type DecodedDirective, decodeDirective, isDirectiveKindJson } from '@quendal/content-ir/directives'
import { cn } from '@quendal/design-system/cn'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { ConversationScopeProvider } from '@quendal/icons/directives'
import { parseJson } from '@quendal/kit/parse-json'
import { readableJson } from '@quendal/rich-content/json-text/readable-json'
import { useEffect, useMemo } from 'react'
import { DirectiveActionCard } from './action-card'
import { reportDirectiveError } from './apply'
import { useDirectives } from './host'
import { DirectivePill, IncompleteDirectiveCard, RawDirectiveText } from './plain-views'
import { directiveRendererFor } from './renderers'

export interface KindDirectiveViewProps {
  /** The directive as a value or as JSON, perhaps still half written. */
  content: unknown
  streaming?: boolean
  conversationId?: string | null
  className?: string
}

function useDecoded(content: unknown): DecodedDirective | null {
  const host = useDirectives()
  const { decoded, failure } = useMemo(() => {
    let failure: string | undefined
    const decoded = decodeDirective(content, (message) => {
      failure = message
    })
    return { decoded, failure }
  }, [content])
  const { reportError } = host
  useEffect(() => {
    if (failure !== undefined) reportDirectiveError({ reportError }, `[kind-directives] ${failure}`)
  }, [failure, reportError])
  return decoded
}

function DecodedView({ directive }: { directive: DecodedDirective }) {
  const Renderer = directiveRendererFor(directive)
  if (Renderer) {
    return (
      // When it fails, a short line takes its place and not the card: directives with a renderer of their own often run
      // without a press, and the card would offer to run them.
      <HostBoundary
        what={`renderer of ${directive.slug}`}
        part={Renderer}
        fallback={<DirectivePill directive={directive} />}
      >
        <Renderer directive={directive} />
      </HostBoundary>
    )
  }
  return directive.parsed.executes ? (
    <DirectiveActionCard directive={directive} />
  ) : (
    <DirectivePill directive={directive} />
  )
}

/** Shows what an agent names, or a change that it proposes and the person can apply. */
export function KindDirectiveView({ content, streaming, conversationId, className }: KindDirectiveViewProps) {
  const directive = useDecoded(content)
  const isUnfinished = typeof content === 'string' && isDirectiveKindJson(content) && parseJson(content) === undefined
  const view = directive ? (
    <DecodedView directive={directive} />
  ) : isUnfinished ? (
    <IncompleteDirectiveCard text={content} streaming={streaming !== false} />
  ) : (
    <RawDirectiveText text={typeof content === 'string' ? content : readableJson(content)} />
  )
  return (
    <div className={cn('min-w-0', className)}>
      {conversationId ? (
        <ConversationScopeProvider conversationId={conversationId}>{view}</ConversationScopeProvider>
      ) : (
        view
      )}
    </div>
  )
}
