import { textOf } from '@quendal/kit/unknown-value'
import { UnlessStopped } from '@quendal/rich-content/blocks/failures/unless-stopped'

interface SandboxedHtmlProps {
  /** Anything else than a text is turned into one. */
  html?: unknown
  title?: string
  /** In pixels, or as CSS writes a length. */
  height?: number | string
  className?: string
  /** Nothing in a picture can be pressed or reached by key: a link would open a stranger's page in this place. */
  isPicture?: boolean
}

/** HTML that nobody vouches for. It runs no script, submits nothing, opens no window and reaches nothing of the page. */
export function SandboxedHtml({ html, title = 'Content', height = 480, className, isPicture }: SandboxedHtmlProps) {
  const source = textOf(html ?? '')
  const frame = (
    // biome-ignore lint/a11y/useIframeTitle: its label names it, and a title would pop up as a tip too.
    <iframe
      aria-label={title}
      sandbox=""
      srcDoc={source}
      className={className}
      style={{ display: 'block', width: '100%', height: '100%', border: 0 }}
    />
  )
  return (
    <span className="block w-full" style={{ height }}>
      <UnlessStopped source={source} what={isPicture ? 'picture' : 'page'}>
        {isPicture ? (
          <span role="img" aria-label={title} className="block h-full">
            <span inert className="block h-full">
              {frame}
            </span>
          </span>
        ) : (
          frame
        )}
      </UnlessStopped>
    </span>
  )
}
