/*
 * Offers menu rows that publish a block of HTML as a page, and a way to preview it in the canvas.
 * The published page is held in the hook's state and decides which rows appear: one to publish
 * while there is none, then copy, open and unpublish. Publishing and unpublishing share one guard,
 * so they can't overlap, and a failure ends in the console and a toast rather than in a rejected
 * promise.
 */
import { CopyGlyph, ExternalLinkGlyph, GlobeGlyph, LoaderCircleGlyph, Trash2Glyph } from '@quendal/icons/glyphs'
import { copyTextToClipboard } from '@quendal/kit/clipboard'
import { toast } from '@quendal/kit/notify'
import { openWindow } from '@quendal/kit/outbound'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { useHtmlPageService } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { useHostUser } from '@quendal/rich-content/blocks/app-bindings/people'
import { useRef, useState } from 'react'
import { useOpenInCanvas } from '../../canvas/open-in-canvas'
import { isWholeHtmlDocument } from '../../source/html-text/whole-document'

const PREVIEW_TITLE = 'HTML Preview'

export const isPublishableHtml = (language: string | undefined, code: string): boolean =>
  language?.toLowerCase() === 'html' && isWholeHtmlDocument(code)

export function htmlPageTitle(html: string): string {
  // The name must be followed by a space or the closing bracket, so <titles> is no match while
  // <TITLE lang="en"> is.
  const start = /<title(?:\s[^>]*)?>/i.exec(html)
  if (!start) return PREVIEW_TITLE
  // Takes what stands before the first closing tag, or all the rest when the title is never
  // closed.
  const [title = ''] = html.slice(start.index + start[0].length).split(/<\/title/i, 1)
  return title.replaceAll(/\s+/g, ' ').trim() || PREVIEW_TITLE
}

/** Opens a page of the code in the canvas. */
export function useHtmlPreview(code: string) {
  const { available, disabledReason, openInCanvas } = useOpenInCanvas()
  return {
    available,
    disabledReason,
    open: () => void openInCanvas({ blockType: 'html', title: PREVIEW_TITLE, data: code }),
  }
}

interface PublishedPage {
  readonly pageId: string
  readonly url: string
}

const COMMON = { category: 'Preview', showToast: false } as const

/** Publishes the code as a page, and then does what a published page allows. None for code that is no page. */
export function usePublishPageRows(code: string, language?: string): MenuItem[] {
  const service = useHtmlPageService()
  const userId = useHostUser()?.id
  const [page, setPage] = useState<PublishedPage>()
  const [busy, setBusy] = useState(false)
  // A ref changes at once, while busy shows only in the next render; a second click in between
  // would otherwise start the work again.
  const running = useRef(false)
  // Comes after all the hooks, so that their order stays the same when the rows come or go.
  if (!service || !userId || !isPublishableHtml(language, code)) return []

  async function once(name: string, words: string, work: () => Promise<void>): Promise<void> {
    if (running.current) return
    running.current = true
    setBusy(true)
    try {
      await work()
    } catch (failure) {
      console.error(`[code-actions] ${name} failed`, failure)
      toast.error(words)
    } finally {
      running.current = false
      setBusy(false)
    }
  }

  const publish = () =>
    once('publish', 'Could not publish the page', async () => {
      const { pageId, url } = await service.createPage(code, htmlPageTitle(code), 'Generated from code block', userId)
      // Set before the link is copied, so the page's rows don't wait for the clipboard. If copying
      // reports no success, the page still counts as published and only the message differs.
      setPage({ pageId, url })
      toast.success((await copyTextToClipboard(url)) ? 'Page published - link copied' : 'Page published')
    })

  if (!page) {
    return [
      {
        ...COMMON,
        key: 'publish-page',
        label: 'Publish as page',
        description: 'A shareable link',
        icon: busy ? LoaderCircleGlyph : GlobeGlyph,
        disabled: busy,
        action: publish,
      },
    ]
  }
  const unpublish = () =>
    once('unpublish', 'Could not unpublish the page', async () => {
      await service.deletePage(page.pageId, userId)
      // Reached only once the deletion has succeeded; after a failure the page and its rows stay,
      // and it can be tried again.
      setPage(undefined)
      toast.success('Page unpublished')
    })
  return [
    {
      ...COMMON,
      key: 'copy-page-link',
      label: 'Copy page link',
      description: page.url,
      icon: CopyGlyph,
      action: () => copyTextToClipboard(page.url),
    },
    {
      ...COMMON,
      key: 'open-page',
      label: 'Open page',
      icon: ExternalLinkGlyph,
      action: () => void openWindow(page.url, '_blank', 'noopener'),
    },
    {
      ...COMMON,
      key: 'unpublish-page',
      label: 'Unpublish page',
      icon: Trash2Glyph,
      disabled: busy,
      action: unpublish,
    },
  ]
}
