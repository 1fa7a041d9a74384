/** Under this feature the person's rules are saved. */
export const CONTEXT_RULES_FEATURE = 'context_rules'

/** The rules of this surface count everywhere. */
export const DEFAULT_SURFACE_KEY = '_default'

export const DEFAULT_INLINE_CAP = 50_000
export const DEFAULT_INLINE_MAX_CHARS = 200
export const FILE_INLINE_DEFAULT_CHARS = 50_000
export const LAZY_SOURCE_DEFAULT_MAX = 6000

export const FILE_SOURCE_KINDS: readonly string[] = ['file', 'processed_document']

export const RICH_ENVELOPE_KEYS: readonly string[] = [
  'content',
  'mutable',
  'persist',
  'source',
  'type',
  'label',
  'description',
  'max_inline_chars',
  'default_max_inline_chars',
  'summary_agent_id',
]

/** Values under these keys are orders to the service, and reach no model as they are. */
export const RESERVED_CONSUMED_KEYS: Readonly<Record<string, 'expanded' | 'directive'>> = {
  surface_chain: 'expanded',
  window_forms: 'expanded',
  __table_access: 'directive',
  __google_files: 'directive',
  __corvane_member: 'directive',
}

/** The service knows these better than the page, and takes them from here. */
export const SERVER_AUTHORITATIVE_KEYS: Readonly<Record<string, 'manifest' | 'active_context'>> = {
  user: 'manifest',
  client: 'manifest',
  organization: 'active_context',
  active_scopes: 'active_context',
}

/** Blocks of the model's instructions that come with a row. */
export const CONTEXT_ROW_BLOCKS: Readonly<Record<string, readonly string[]>> = {
  organization: ['organization_catalog'],
}

/** The tool by which a model fetches the rest of a row. */
export const CONTEXT_FETCHABLE_ROWS: Readonly<Record<string, string>> = { organization: 'scope_system' }

export const ATTACHMENT_KEY_PREFIXES: readonly string[] = ['attached_document_', 'attached_file_', 'resource_file_']
