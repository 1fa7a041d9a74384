import type { HtmlPreviewProps } from '@quendal/rich-content/blocks/plain-faces'
import { HeldPage } from './held-page'
import { HtmlPageFence } from './html-page-fence'
import { pageTitleOf } from './page-preview'

/** An HTML artifact where no host brings a preview of its own. */
export function BareHtmlPreview({ code = '', fill, title, isComplete, ...from }: HtmlPreviewProps) {
  if (!fill) return <HtmlPageFence html={code} isComplete={isComplete !== false} {...from} />
  return (
    <HeldPage
      html={code}
      mode="canvas"
      title={pageTitleOf(code) || title || 'Web page'}
      className="orvek-page-paper w-full border-0 bg-background"
      style={{ height: '100%', minHeight: '16rem' }}
    />
  )
}

export default BareHtmlPreview
