import type { TellParent } from './tell-parent'

interface CampaignMessages {
  readonly askMessage: string
  readonly answerMessage: string
}

/** Has links to the platform's other sites carry the campaign by which the person came, when the page around knows it. */
export function carryCampaign(
  tell: TellParent,
  ownDomains: readonly string[],
  { askMessage, answerMessage }: CampaignMessages,
): void {
  if (window === window.parent) return
  const tagNames = ['utm_source', 'utm_medium', 'utm_campaign', 'utm_term', 'utm_content']
  let answer: { readonly host: string; readonly tags: Readonly<Record<string, unknown>> } | undefined

  addEventListener('message', ({ source, data }) => {
    if (source !== parent || data?.type !== answerMessage) return
    const { host, tags } = data
    if (typeof host === 'string' && typeof tags === 'object' && tags !== null) {
      answer = { host: host.toLowerCase(), tags }
    }
  })

  function carry({ target }: Event): void {
    const link = target instanceof Element ? target.closest<HTMLAnchorElement>('a[href]') : null
    const url = link && URL.parse(link.href)
    if (!answer || !link || !url || !/^https?:$/.test(url.protocol) || url.host === answer.host) return
    if (!ownDomains.some((domain) => url.hostname === domain || url.hostname.endsWith(`.${domain}`))) return
    for (const name of tagNames) {
      const tag = Object.hasOwn(answer.tags, name) ? answer.tags[name] : undefined
      url.searchParams.delete(name)
      if (typeof tag === 'string' && tag !== '') url.searchParams.set(name, tag)
    }
    link.href = url.href
  }
  document.addEventListener('click', carry, true)
  document.addEventListener('auxclick', carry, true)
  tell({ type: askMessage })
}
