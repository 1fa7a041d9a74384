import { textOf } from '@quendal/kit/unknown-value'

interface SandboxedHtmlProps {
  /** Anything else than a text is turned into one. */
  html?: unknown
  title?: string
  /** In pixels, or as CSS writes a length. */
  height?: number | string
  className?: string
}

/** HTML that nobody vouches for. It runs no script, submits nothing, opens no window and reaches nothing of the page. */
export const SandboxedHtml = ({ html, title = 'Content', height = 480, className }: SandboxedHtmlProps) => (
  // biome-ignore lint/a11y/useIframeTitle: its label names it, and a title would pop up as a tip too.
  <iframe
    aria-label={title}
    sandbox=""
    srcDoc={textOf(html ?? '')}
    className={className}
    style={{ width: '100%', height, border: 0 }}
  />
)
