import { clientLazy } from '@quendal/kit/lazy'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { EMBED_ALLOW, PUBLISHED_PAGE_SANDBOX, usePageSandbox, webPageAddress } from './page-sandbox'
import { RenderingWebpagePlaceholder } from './rendering-placeholder'

const HeldPage = clientLazy(async () => (await import('./held-page')).HeldPage, {
  loading: RenderingWebpagePlaceholder,
})

const pagePaper = (unified: boolean) => (unified ? 'orvek-page-paper bg-background' : 'bg-card')

interface PublishedPageProps {
  url: string
  title: string
}

/** A page as it stands on the web. */
export function PublishedPage({ url, title }: PublishedPageProps) {
  const unified = useUnifiedBlocks()
  const address = webPageAddress(url)
  const sandbox = usePageSandbox(address, PUBLISHED_PAGE_SANDBOX)
  return (
    <iframe
      key={sandbox}
      src={address}
      aria-label={title}
      title={unified ? undefined : title}
      sandbox={sandbox}
      allow={EMBED_ALLOW}
      allowFullScreen
      loading="lazy"
      className={`block h-120 max-h-[min(85dvh,1200px)] w-full border-0 ${pagePaper(unified)}`}
    />
  )
}

interface PageDraftProps {
  html: string
  title: string
  /** Stands in the boxes for embeds of other sites. Without it the frame has a note of its own. */
  foreignFrameNote?: string
}

/** A page that nobody has published, as tall as its content. */
export function PageDraft({ html, title, foreignFrameNote }: PageDraftProps) {
  const unified = useUnifiedBlocks()
  return (
    <HeldPage
      {...{ html, title, foreignFrameNote }}
      mode="inline"
      frameSafety={unified}
      className={`block w-full border-0 ${pagePaper(unified)}`}
    />
  )
}
