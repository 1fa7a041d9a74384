import { messageOf } from '@quendal/kit/message-of'
import { useFindHtmlPage, usePublishHtmlPage } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { useEffect, useEffectEvent, useState } from 'react'

const READ_PAGE_TIMEOUT_MS = 8000

/** Whether the page of a block is published, and where. */
type PageFenceState =
  | { readonly at: 'reading' | 'unpublished' | 'converting' }
  | { readonly at: 'preview'; readonly url: string }
  | { readonly at: 'error'; readonly message: string }

interface PageSource {
  /** What is published. */
  readonly html: string
  readonly title: string
  readonly artifactId: string | undefined
  readonly messageId: string | undefined
  readonly conversationId: string | undefined
  /** The text is complete, and it is a page. */
  readonly isPage: boolean
}

const UNPUBLISHED: PageFenceState = { at: 'unpublished' }

/** Looks for the published page of a block, and publishes it when asked to. */
export function usePublishedPage(source: PageSource) {
  const { html, artifactId, isPage } = source
  const publishPage = usePublishHtmlPage()
  const findPage = useFindHtmlPage()
  const canFind = isPage && artifactId !== undefined && Boolean(publishPage && findPage)
  const [state, setState] = useState<PageFenceState>({ at: canFind ? 'reading' : 'unpublished' })

  const find = useEffectEvent(async () => await findPage?.({ artifactId }))
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text may have another page.
  useEffect(() => {
    if (!canFind) return
    let latest = 0
    let hasFailed = false
    let timer: ReturnType<typeof setTimeout>
    async function look(): Promise<void> {
      const own = ++latest
      hasFailed = false
      const settle = (next: PageFenceState, from: readonly PageFenceState['at'][]) => {
        if (own === latest) setState((last) => (from.includes(last.at) ? next : last))
      }
      settle({ at: 'reading' }, ['unpublished', 'preview'])
      clearTimeout(timer)
      timer = setTimeout(() => settle(UNPUBLISHED, ['reading']), READ_PAGE_TIMEOUT_MS)
      // A page that can't be asked for may be there all the same, so a failure says nothing.
      const found = await find().catch(() => {
        if (own === latest) hasFailed = true
      })
      if (found) settle({ at: 'preview', url: found.url }, ['reading', 'unpublished'])
      else settle(UNPUBLISHED, ['reading'])
    }
    void look()
    const lookAgain = () => {
      if (hasFailed) void look()
    }
    window.addEventListener('online', lookAgain)
    return () => {
      latest = -1
      clearTimeout(timer)
      window.removeEventListener('online', lookAgain)
    }
  }, [canFind, artifactId, html])

  async function publish(): Promise<void> {
    if (!publishPage) return
    setState({ at: 'converting' })
    const { title, messageId, conversationId } = source
    try {
      const page = await publishPage({ html, title, messageId, conversationId, ...(artifactId && { artifactId }) })
      if (!page) throw new Error('Failed to render HTML preview')
      setState({ at: 'preview', url: page.url })
    } catch (failure) {
      setState({ at: 'error', message: messageOf(failure) || 'Failed to render HTML preview' })
    }
  }

  return { state, publish: publishPage ? publish : undefined }
}
