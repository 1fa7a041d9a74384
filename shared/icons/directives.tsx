// What the views of an agent's directives draw with and read.
import { globalSlot } from '@quendal/kit/global-slot'
import { createContext, type ReactNode, useContext, useMemo } from 'react'
import { FilePlusGlyph, type Glyph, PencilGlyph, PlayGlyph, Trash2Glyph, WebhookGlyph } from './glyphs'

/**
 * Typed as unknown so that `includes` accepts a noun that is null or undefined; neither is in the
 * list.
 */
const AGENT_NOUNS: readonly unknown[] = ['create_agent', 'create_agent_definition', 'agent']

/**
 * The noun matters for 'action' alone: 'action' with 'agent' gives the web hook, 'delete' with
 * 'agent' the bin. A null, missing or unknown class falls to the play glyph.
 */
export function glyphForOperation(directiveClass: string | null | undefined, noun?: string | null): Glyph {
  switch (directiveClass) {
    case 'action':
      return AGENT_NOUNS.includes(noun) ? WebhookGlyph : PlayGlyph
    case 'create':
      return FilePlusGlyph
    case 'update':
      return PencilGlyph
    case 'delete':
      return Trash2Glyph
    default:
      return PlayGlyph
  }
}

/** The directive operations that the renderer of rich content supplies. */
export type DirectiveHost = Readonly<Record<string, unknown>>

export interface ConversationScope {
  /** Absent outside any provider; null inside one that knows no conversation. */
  readonly conversationId?: string | null
}

/**
 * Provider and hook both fetch the context through this one key; React matches them by context
 * identity, so they must get the same object.
 */
const hostContext = () => globalSlot('@quendal/icons/directive-host', () => createContext<DirectiveHost>({}))
const scopeContext = () => globalSlot('@quendal/icons/conversation-scope', () => createContext<ConversationScope>({}))

export function DirectiveHostProvider({ host, children }: { host: DirectiveHost; children?: ReactNode }) {
  const Host = hostContext()
  return <Host value={host}>{children}</Host>
}

export function useDirectiveHost(): DirectiveHost {
  return useContext(hostContext())
}

/**
 * The default replaces only an undefined id; null passes through unchanged.
 */
export function ConversationScopeProvider({
  conversationId = null,
  children,
}: ConversationScope & { children?: ReactNode }) {
  const Scope = scopeContext()
  // Keeps the same object while the id is unchanged, so a new render of the provider does not by
  // itself redraw the readers of the context.
  const scope = useMemo(() => ({ conversationId }), [conversationId])
  return <Scope value={scope}>{children}</Scope>
}

export function useConversationScope(): ConversationScope {
  return useContext(scopeContext())
}
