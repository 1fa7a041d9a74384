import type { OrvekTransport } from '@quendal/backend/transport'

/** The server that a conversation lives on. */
export interface BackendFacts {
  readonly locality?: string | null
  readonly reach?: string | null
  readonly target?: {
    readonly baseUrl: string
    readonly channel?: string | null
    readonly box?: { readonly rowId: string; readonly kind?: string | null } | null
  } | null
  /** The doors that it offers, such as "GET /schema/bundle/llm-params". Absent when it doesn't say. */
  readonly doors?: readonly string[]
}

export interface BackendRefusal {
  readonly allowed: false
  readonly code: string
  readonly userMessage: string
}

export type BackendVerdict =
  BackendRefusal | { readonly allowed: true; readonly transport: OrvekTransport; readonly facts: BackendFacts }

export type BackendDoor = 'send' | 'rejoin' | 'answer' | 'tool-answer'

/** What a host answers about a conversation. */
export type HostBackend =
  BackendRefusal | (BackendFacts & { readonly allowed?: true; readonly transport: OrvekTransport })

export type FindBackend = (
  conversationId: string | null,
  about: {
    readonly door: BackendDoor
    readonly sourceFeature: string | null
    readonly newConversationId?: string
  },
) => HostBackend | Promise<HostBackend>
