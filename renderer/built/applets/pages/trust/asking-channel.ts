// What a framed page reaches its applet by. The page's author could send away whatever a source answers, and need not
// belong to the organization in which it lies. So the person is asked first, whichever way the page takes to it.
import { type AppletChannel, type AppletSource, appletRefusal, trustFor } from '@quendal/applets/contract'
import type { DataPort, DataPortResult } from '@quendal/data/entity'
import { getOrMake } from '@quendal/data/remember'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { readRecordTarget } from '../../actions/into-target'
import { WRITE_ROW } from '../../actions/page-actions'
import type { AppletPageData } from '../page'

type Refusal = Extract<DataPortResult<never>, { ok: false }>

const QUESTION = 'This page asks for records of another of your organizations. Its author could get them all.'
const ROWS = 'rows:'

const homeOf = (source: AppletSource) => ('organization_id' in source ? source.organization_id : undefined)

/** Answers as the whole does, save for these members. */
const changed = <Whole extends object>(whole: Whole, members: Partial<Whole>): Whole =>
  Object.assign(Object.create(whole), members)

function askingChannel({ channel, record, confirmSpend }: AppletPageData): AppletChannel {
  const { data, surface, events } = channel
  /** By organization: the person is asked once for each. */
  const agreements = new Map<string, Promise<boolean>>()

  async function refusalOf(source: AppletSource | undefined): Promise<Refusal | undefined> {
    const home = source && homeOf(source)
    if (!home || home === record.organizationId) return undefined
    const { tables, records } = trustFor(await channel.viewer(), record, home)
    // What no applet of a stranger gets is refused by its host, and nobody is asked for it.
    if (('entity' in source ? records : tables) !== 'yes') return undefined
    const ask = async () => (await confirmSpend?.({ question: QUESTION, label: 'Allow' })) ?? false
    if (await getOrMake(agreements, home, ask)) return undefined
    const message = `"${source.alias}" lies in another organization than this page.`
    return { ok: false, error: { code: 'permission_denied', message } }
  }
  const refusalOfAlias = (alias: string) => refusalOf(record.sources.find((source) => source.alias === alias))

  const asking = <Name extends Exclude<keyof DataPort, 'sources' | 'subscribe'>>(name: Name) =>
    (async (alias: string, ...given: unknown[]) =>
      (await refusalOfAlias(alias)) ?? Reflect.apply(data[name], data, [alias, ...given])) as DataPort[Name]

  const askingPort: DataPort = {
    sources: () => data.sources(),
    columns: asking('columns'),
    list: asking('list'),
    get: asking('get'),
    aggregate: asking('aggregate'),
    create: asking('create'),
    update: asking('update'),
    archive: asking('archive'),
    restore: asking('restore'),
    subscribe(event, listener) {
      let stop = () => {}
      let isOver = false
      void refusalOfAlias(event.slice(ROWS.length)).then((refusal) => {
        if (!refusal && !isOver) stop = data.subscribe(event, listener)
      })
      return () => {
        isOver = true
        stop()
      }
    },
  }

  /** The source that an action would write into. */
  async function sourceOfAction(name: string, input: unknown, into: unknown): Promise<AppletSource | undefined> {
    const { sources } = record
    if (name === WRITE_ROW) return sources.find(({ alias }) => alias === textFieldOf(input, 'source'))
    const target = readRecordTarget(into)
    if (!target) return undefined
    if ('tableId' in target) return sources.find((source) => 'table_id' in source && source.table_id === target.tableId)
    const elsewhere = sources.filter((source) => 'table_id' in source && homeOf(source) !== record.organizationId)
    const rows = await Promise.all(elsewhere.map(({ alias }) => data.get(alias, target.recordId)))
    return elsewhere.find((_, at) => rows[at]?.ok && rows[at].data !== null)
  }

  return changed(channel, {
    data: askingPort,
    events: changed(events, {
      async on(stream) {
        const refusal = stream.startsWith(ROWS) && (await refusalOfAlias(stream.slice(ROWS.length)))
        if (refusal) throw appletRefusal(refusal.error.code, refusal.error.message).error
        return events.on(stream)
      },
    }),
    surface: changed(surface, {
      async runAction(name, input, by, options) {
        const refusal = await refusalOf(await sourceOfAction(name, input, options?.into))
        return refusal
          ? appletRefusal(refusal.error.code, refusal.error.message)
          : surface.runAction(name, input, by, options)
      },
    }),
  })
}

/** One for all documents that a page's frame shows, since the runs of an earlier one go on. */
const channels = new WeakMap<AppletChannel, AppletChannel>()

export function askingData(data: AppletPageData): AppletPageData {
  const channel = channels.get(data.channel) ?? askingChannel(data)
  channels.set(data.channel, channel)
  return { ...data, channel }
}
