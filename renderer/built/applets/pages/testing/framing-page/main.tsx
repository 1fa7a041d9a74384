import '@quendal/design-system/styles.css'
import type { AppletChannel } from '@quendal/applets/contract'
import { useRows } from '@quendal/applets/kit/rows/use-rows'
import { PRETEND_RECORD, pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { provideScopeEntries } from '@quendal/code-runtime/scope'
import { runOwnScriptsOnly } from '@quendal/kit/own-scripts'
import { registerKindHost } from '@quendal/rich-content/host'
import { HtmlDocumentFrame } from '@quendal/rich-content/html/sandbox/html-frame/html-document-frame'
import { createRoot } from 'react-dom/client'
import { AppletMount } from '../../../mount/applet-mount'
import type { AppletMountOptions } from '../../../mount/mount-options'

export interface PageWithApplets {
  /** Shows these pages, or code, each as an applet of its own: of the viewer's organization, unless another is named. */
  show(pages: readonly string[], organizationId?: string): void
  /** What framed pages have told by `parent.postMessage({ told })`. */
  readonly told: unknown[]
  /** What their applets were asked to do beyond reading. */
  readonly done: unknown[]
}

runOwnScriptsOnly()
provideScopeEntries({ '@quendal/applets/react': { useRows } })
const told: unknown[] = []
const done: unknown[] = []
addEventListener('message', ({ data }) => {
  if (data?.told !== undefined) told.push(data.told)
})

const OPTIONS: AppletMountOptions = {
  renderHtmlEntry: ({ source, page, title }) => (
    <HtmlDocumentFrame html={source} pageHost={page} title={title} style={{ height: 200 }} />
  ),
  openApp: ({ href }) => void done.push(`open ${href}`),
  async pickFiles() {
    done.push('pick files')
    return []
  },
  frame: {
    async confirmSpend({ question }) {
      done.push(question)
      return true
    },
  },
  organizationName: () => 'Northwind',
}
const SCOPE = {}

function appletOf(source: string, index: number, organizationId = PRETEND_RECORD.organizationId): AppletChannel {
  const entry = source.startsWith('<') ? 'page.html' : 'app.tsx'
  const host = pretendHost({
    record: {
      id: `applet-${index}`,
      organizationId,
      entry,
      files: { [entry]: source },
      sources: [{ alias: 'orders', table_id: 'orders', organization_id: organizationId }],
    },
    tables: { orders: [{ name: 'Tea' }], salaries: [{ name: 'Ada', amount: 1 }] },
  })
  const { surface, intelligence } = host.channel
  surface.runAction = async (name, input, by) => {
    done.push(`${name} by ${by}`)
    if (name === 'colleague.writes') host.data.write('orders', 'orders-1', Object(input))
    return { ok: true, data: null }
  }
  const run = intelligence.run
  intelligence.run = (request) => {
    done.push(`run ${request.key}`)
    return run(request)
  }
  return host.channel
}

registerKindHost({
  renderBlockRenderers: {
    renderKind: () => (
      <button type="button" style={{ width: '100%', height: 100 }} onClick={() => done.push('pressed a block')}>
        Delete
      </button>
    ),
  },
})

const root = createRoot(document.getElementById('root') as HTMLElement)
const page: PageWithApplets = {
  show(pages, organizationId) {
    const applets = pages.map((page, index) => appletOf(page, index, organizationId))
    root.render(
      applets.map((channel) => (
        <AppletMount key={channel.appletId} channel={channel} scope={SCOPE} options={OPTIONS} />
      )),
    )
  },
  told,
  done,
}
Object.assign(window, { applets: page })
