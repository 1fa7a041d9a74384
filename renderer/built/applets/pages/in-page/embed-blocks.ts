import type { HoleTracker } from '@quendal/rich-content/html/sandbox/render-blocks/tracker'
import type { HoleView } from '@quendal/rich-content/html/sandbox/render-blocks/views'
import type { HostConnection } from './connect-to-host'

type Fields = Readonly<Record<string, unknown>>

interface Embed {
  readonly element: HTMLElement
  readonly block: Fields
  isOpen: boolean
}

/** Leaves room in the page for what the page around draws: records, typed values, other applets. */
export function embedBlocks(
  { tell, on }: HostConnection,
  makeTracker: (win: Window & typeof globalThis, post: (holeId: string, view: HoleView) => void) => HoleTracker,
) {
  const stops = 'a[href], button, input, select, textarea, [tabindex]:not([tabindex="-1"])'
  const byId = ['applet', 'data_page', 'space_page', 'run']
  const embeds = new Map<string, Embed>()
  const ids = new WeakMap<Element, string>()
  let tracker: HoleTracker | undefined
  let lastId = 0
  let isBackwards = false

  /** What is asked for: a row, `{record, table}`, `{kind, value}`, `{applet: id}`, or a block as the host takes it. */
  function blockOf(what: Fields): Fields {
    if (typeof what.type === 'string') return what
    const type = byId.find((one) => typeof what[one] === 'string')
    if (type) return { type, id: what[type] }
    const record = what.record ?? what._id
    if (typeof record !== 'string') return { type: 'kind', kind: what.kind, value: what.value }
    const table = typeof what.table === 'string' && { table_id: what.table }
    return { type: 'kind', address: { __kind: 'relation', token: 'record', _record_id: record, ...table } }
  }
  function start(): HoleTracker {
    tracker ??= makeTracker(window, (holeId, view) => {
      const embed = embeds.get(holeId)
      if (!embed) return
      if (embed.isOpen) tell('render-block-view', { holeId, view })
      else tell('render-block-open', { holeId, view, block: embed.block })
      embed.isOpen = true
    })
    return tracker
  }
  function remove(element: Element): void {
    const holeId = ids.get(element)
    if (holeId === undefined) return
    ids.delete(element)
    tracker?.remove(holeId)
    if (embeds.get(holeId)?.isOpen) tell('render-block-close', { holeId })
    embeds.delete(holeId)
  }
  /** Draws it in the element. Returns what takes it away. */
  function embed(element: HTMLElement, what: Fields): () => void {
    remove(element)
    lastId += 1
    const holeId = `embed-${lastId}`
    ids.set(element, holeId)
    embeds.set(holeId, { element, block: blockOf(what), isOpen: false })
    element.tabIndex = 0
    element.onfocus = () => tell('render-block-focus', { holeId, edge: isBackwards ? 'end' : 'start' })
    const track = () => {
      if (embeds.has(holeId)) start().add(holeId, element)
    }
    if (document.body) track()
    else addEventListener('DOMContentLoaded', track, { once: true })
    return () => {
      if (ids.get(element) === holeId) remove(element)
    }
  }

  addEventListener('keydown', ({ key, shiftKey }) => {
    if (key === 'Tab') isBackwards = shiftKey
  })
  on('render-block-size', ({ holeId, height }: { holeId: string; height: number }) => {
    const element = embeds.get(holeId)?.element
    if (element) element.style.height = `${height}px`
  })
  on('render-block-state', ({ holeId, state, sentence }: { holeId: string; state: string; sentence?: string }) => {
    const element = embeds.get(holeId)?.element
    if (!element) return
    element.dataset.state = state
    element.textContent = sentence ?? ''
    if (state !== 'drawn') element.style.height = ''
  })
  on('render-block-focus-out', ({ holeId, edge }: { holeId: string; edge: string }) => {
    const element = embeds.get(holeId)?.element
    if (!element) return
    const all = [...document.querySelectorAll<HTMLElement>(stops)]
    all[all.indexOf(element) + (edge === 'after' ? 1 : -1)]?.focus()
  })
  on('render-block-scroll', ({ dx, dy }: { dx: number; dy: number }) => scrollBy(dx, dy))

  class OrvekEmbed extends HTMLElement {
    static get observedAttributes() {
      return ['record', 'table', 'kind', 'value', ...byId]
    }

    connectedCallback(): void {
      this.style.display ||= 'block'
      const what: Record<string, unknown> = Object.fromEntries(
        OrvekEmbed.observedAttributes.flatMap((name) => {
          const text = this.getAttribute(name)
          return text === null ? [] : [[name, text]]
        }),
      )
      if (typeof what.value === 'string') {
        try {
          what.value = JSON.parse(what.value)
        } catch {
          // A text is a value too.
        }
      }
      embed(this, what)
    }
    disconnectedCallback(): void {
      remove(this)
    }
    attributeChangedCallback(): void {
      if (this.isConnected && ids.has(this)) this.connectedCallback()
    }
  }
  customElements.define('orvek-embed', OrvekEmbed)
  return embed
}
