import type { AppletRecord, AppletReport } from '@quendal/applets/contract'
import * as kit from '@quendal/applets/kit'
import { pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { createOrvekTransport } from '@quendal/backend/transport'
import { provideScopeEntries } from '@quendal/code-runtime/scope'
import { dbOverHost } from '@quendal/data/connection/host-clients'
import { insert } from '@quendal/data/doors/facade'
import { definition } from '@quendal/data/tables/app.generated'
import { Button } from '@quendal/design-system/control-button'
import { SegmentedControl } from '@quendal/design-system/control-tabs'
import { Textarea } from '@quendal/design-system/control-textarea'
import { messageOf } from '@quendal/kit/message-of'
import { DEMO_TABLES } from '@quendal/local-platform/demo'
import { HtmlDocumentFrame } from '@quendal/rich-content/html/sandbox/html-frame/html-document-frame'
import { type Dispatch, type SetStateAction, useEffect, useState } from 'react'
import { appletHostOptions } from '../../../../renderer/built/applets/host/connection'
import { createAppletHostRoot } from '../../../../renderer/built/applets/host/root'
import { AppletMount } from '../../../../renderer/built/applets/mount/applet-mount'
import type { AppletMountOptions } from '../../../../renderer/built/applets/mount/mount-options'
import { adasClient } from '../../demo-client'
import { Example } from '../../example'
import { isPlatformRunning } from '../../records-store'

export const title = 'Write an applet'

provideScopeEntries({ '@quendal/applets/react': kit })

const COMPONENT = `import { useRows, useJob, JobButton, JobOutput } from '@quendal/applets/react'

export default function OrderDesk() {
  const orders = useRows('orders')
  const job = useJob('note')
  return (
    <div className="flex flex-col gap-4 p-4">
      <h4 className="text-title-2">{orders.total ?? '…'} orders</h4>
      <ul className="grid grid-cols-[repeat(auto-fill,minmax(11rem,1fr))] gap-2">
        {orders.rows.slice(0, 6).map((row) => (
          <li key={row._id} className="rounded-group bg-muted p-3">
            {row.name ?? row.title ?? row.number}
          </li>
        ))}
      </ul>
      <JobButton job={job} label="Write a note" variables={{ topic: 'our orders' }} />
      <JobOutput job={job} />
    </div>
  )
}`

const PAGE = `<body style="font-family: system-ui; padding: 1rem">
  <h1>Orders</h1>
  <ul id="orders"></ul>
  <p id="note"></p>
  <button onclick="orvek.open('portal')">Open the portal</button>
  <script>
    orvek.runButton(document.querySelector('#note'), { job: 'note', label: 'Write a note', inputs: { topic: 'our orders' } })
    orvek.rows('orders', { pageSize: 6 }).then(({ rows }) => {
      for (const row of rows) {
        const line = document.querySelector('#orders').appendChild(document.createElement('li'))
        line.textContent = row.name ?? row.title ?? row.number
      }
    })
    orvek.rows('customers')
  </script>
</body>`

const LAYOUT = JSON.stringify(
  { kind: 'chat', job: 'note', options: { title: 'Notes', intro: 'Ask for a note.' } },
  null,
  2,
)

const SAMPLES = { component: COMPONENT, page: PAGE, layout: LAYOUT }
type Form = keyof typeof SAMPLES
const FORMS = [
  { value: 'component', label: 'A component' },
  { value: 'page', label: 'A page' },
  { value: 'layout', label: 'A layout' },
] as const
const DATA = [
  { value: 'pretended', label: 'Pretended rows' },
  { value: 'ada', label: "Ada's own" },
] as const

const { id: TABLE, organizationId: NORTHWIND } = DEMO_TABLES.orders
const ORDERS = { alias: 'orders', table_id: TABLE, organization_id: NORTHWIND }
const JOB = { alias: 'note', key: 'orders.note' }

type Report = Dispatch<SetStateAction<readonly AppletReport[]>>

function ownRecord(form: Form, text: string): Partial<AppletRecord> {
  const common = { id: crypto.randomUUID(), sources: [ORDERS], mandates: [JOB] }
  if (form === 'layout') return { ...common, layout: JSON.parse(text) }
  const entry = form === 'page' ? 'page.html' : 'app.tsx'
  return { ...common, entry, files: { [entry]: text } }
}

/** The applet's host, with rows that only this page has. */
function pretended(record: Partial<AppletRecord>, report: (report: AppletReport) => void) {
  const rows = ['Tea for Café Émile', 'Rye for Zest Catering', 'Oats for Harbor House'].map((name) => ({ name }))
  return pretendHost({ record, tables: { orders: rows }, channel: { reportError: report } }).channel
}

/** Saves the applet as one of Ada's organization, and opens it as she would. */
async function adas(record: Partial<AppletRecord>, report: (report: AppletReport) => void) {
  const { id = '', files = {}, entry, sources, mandates, layout } = record
  const backendClient = await adasClient(isPlatformRunning() ? '/running-platform' : '/database')
  await insert(dbOverHost(backendClient), definition, {
    ...{ id, name: 'Tried in the gallery', organization_id: NORTHWIND },
    ...{ files, entry, sources, mandates, layout_config: layout },
  })
  const transport = createOrvekTransport({
    baseUrl: `${location.origin}/agents`,
    credentials: { kind: 'scoped', token: 'ada' },
  })
  return createAppletHostRoot({
    ...appletHostOptions({ backendClient, transport, activeOrganizationId: () => NORTHWIND }),
    appletId: id,
    nav: { go() {}, current: () => ({ path: [], params: {} }) },
    reportError: report,
  })
}

const SCOPE = {}

const optionsFor = (report: Report): AppletMountOptions => ({
  renderHtmlEntry: ({ source, page, title: name }) => (
    <HtmlDocumentFrame html={source} pageHost={page} title={name} className="w-full" style={{ height: 420 }} />
  ),
  openApp: ({ href }) =>
    report((all) => [...all, { code: 'opened', message: `Would open ${href}`, retryable: false, where: 'page' }]),
})

interface Drawn {
  readonly channel: Parameters<typeof AppletMount>[0]['channel']
  readonly options: AppletMountOptions
}

function useApplet(form: Form, text: string, data: string, setReports: Report) {
  const [drawn, setDrawn] = useState<Drawn | string>('Opening…')
  useEffect(() => {
    let isWanted = true
    const report = (one: AppletReport) => setReports((all) => [...all, one])
    setReports([])
    async function open(): Promise<Drawn> {
      const record = ownRecord(form, text)
      const channel = data === 'ada' ? await adas(record, report) : pretended(record, report)
      return { channel, options: optionsFor(setReports) }
    }
    open()
      .catch(messageOf)
      .then((result) => isWanted && setDrawn(result))
    return () => {
      isWanted = false
    }
  }, [form, text, data, setReports])
  return drawn
}

function Applet({ form, text, data }: { form: Form; text: string; data: string }) {
  const [reports, setReports] = useState<readonly AppletReport[]>([])
  const drawn = useApplet(form, text, data, setReports)
  return (
    <>
      <div className="overflow-clip rounded-group border border-border">
        {typeof drawn === 'string' ? <p className="p-4">{drawn}</p> : <AppletMount scope={SCOPE} {...drawn} />}
      </div>
      <ul aria-label="Reports" className="wrap-anywhere flex flex-col gap-1 text-footnote text-muted-foreground">
        {reports.map(({ code, message, where }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: reports are only added.
          <li key={index}>
            <strong>{code}</strong> {message} ({where})
          </li>
        ))}
      </ul>
    </>
  )
}

export default function WriteAnApplet() {
  const [form, setForm] = useState<Form>('component')
  const [data, setData] = useState<string>('pretended')
  const [text, setText] = useState(COMPONENT)
  const [run, setRun] = useState({ form, text, count: 0 })

  function choose(next: Form): void {
    setForm(next)
    setText(SAMPLES[next])
    setRun({ form: next, text: SAMPLES[next], count: run.count + 1 })
  }
  return (
    <Example
      title="An applet of your own"
      note="Change it and run it: a colour that nobody can read, a class of its own, a source that it lacks. What it reports to its author stands below."
      className="flex-col items-stretch"
    >
      <div className="flex flex-wrap gap-2">
        <SegmentedControl aria-label="Form" data={FORMS} value={form} onValueChange={(next) => choose(next as Form)} />
        <SegmentedControl aria-label="Data" data={DATA} value={data} onValueChange={setData} />
      </div>
      <Textarea aria-label="Source" rows={14} value={text} onChange={({ target }) => setText(target.value)} />
      <Button className="self-start" onClick={() => setRun({ form, text, count: run.count + 1 })}>
        Run
      </Button>
      <Applet key={run.count} form={run.form} text={run.text} data={data} />
    </Example>
  )
}
