// Every colour is a custom property, so that whoever prints can give others. A rule that reads one names its default too,
// and so also works without the block that sets them.

export const DOCUMENT_TOKENS = {
  accent: '#667eea',
  'accent-2': '#764ba2',
  bg: '#ffffff',
  border: '#e1e1e1',
  'border-muted': '#d1d5db',
  'border-strong': '#e5e5e5',
  'code-bg': '#f5f5f5',
  'code-block-bg': '#f8f8f8',
  'code-block-fg': '#333',
  'code-fg': '#d73a49',
  fg: '#1a1a1a',
  'fg-muted': '#4a4a4a',
  'fg-subtle': '#6b7280',
  heading: '#2a2a2a',
  'heading-sub': '#3a3a3a',
  'link-fg': '#374151',
  'link-hover-fg': '#1f2937',
  'link-underline': '#9ca3af',
  'quote-fg': '#666',
  shadow: 'rgba(0, 0, 0, 0.1)',
  'shadow-strong': 'rgba(0, 0, 0, 0.2)',
  success: '#2d5016',
  'success-2': '#1e3a0f',
  surface: '#f8f9fa',
  'table-fg': '#333333',
} as const

export const ARTICLE_TOKENS = {
  accent: '#2563eb',
  bg: '#fff',
  border: '#e5e7eb',
  'border-muted': '#d1d5db',
  'code-bg': '#f1f5f9',
  fg: '#1a1a1a',
  'fg-muted': '#374151',
  'fg-subtle': '#64748b',
  heading: '#111827',
  ink: '#0f172a',
  line: '#e2e8f0',
  'quote-bg': '#f5f3ff',
  'quote-border': '#6366f1',
  surface: '#f8fafc',
  'surface-sunken': '#f3f4f6',
  'table-head-bg': '#1e293b',
  'table-head-border': '#334155',
} as const

type Tokens = Readonly<Record<string, string>>

/** Writes one of these colours as a style sheet reads it, with its default. */
export const colorsOf =
  <Own extends Tokens>(tokens: Own) =>
  (name: keyof Own & string): string =>
    `var(--orvek-print-${name}, ${tokens[name]})`

export const tokensCss = (tokens: Tokens): string =>
  `:root {\n${Object.entries(tokens)
    .map(([name, value]) => `  --orvek-print-${name}: ${value};\n`)
    .join('')}}`

export const SYSTEM_FONT =
  "-apple-system, BlinkMacSystemFont, 'Segoe UI', Roboto, Oxygen, Ubuntu, Cantarell, sans-serif"

/** Engines leave backgrounds out on paper unless told. */
export const PRINTS_ITS_BACKGROUND = '-webkit-print-color-adjust: exact; print-color-adjust: exact;'
