// The channel of an applet as its pages and components have it. It asks the person before it brings what their colleagues
// may not have, of another organization or of their own, and before an action that they may not have meant. Whatever draws an
// applet gets this channel, so that no part of it has to remember to ask.
import {
  type ActionOptions,
  type AppletChannel,
  type AppletRecord,
  type AppletRefusal,
  type AppletSource,
  appletRefusal,
  trustFor,
  trustIn,
  type ValueKeeper,
} from '@quendal/applets/contract'
import { forgetOnPersonChange } from '@quendal/auth/custody/person-change'
import type { DataPort, DataPortResult } from '@quendal/data/entity'
import { getOrMake } from '@quendal/data/remember'
import { success } from '@quendal/data/results'
import type { FlatSurfaceAction } from '@quendal/kit/actions'
import { changed } from '@quendal/kit/changed'
import { parseJson } from '@quendal/kit/parse-json'
import { wasPageUsedSince } from '@quendal/kit/presses/page-use'
import { sha256Of } from '@quendal/kit/sha-256'
import { stableJson } from '@quendal/kit/stable-json'
import { jsonOf, textFieldOf } from '@quendal/kit/unknown-value'
import { readRecordTarget } from '../actions/into-target'
import { WRITE_ROW } from '../actions/page-actions'
import { plainCopy } from '../host/plain-copy'
import type { AppletPageData } from '../pages/page'
import { actionQuestion, homeOfAction, isLeading, recordsQuestion, withheldTableQuestion } from './questions'
import { shownSince, wasLeft } from './while-shown'

interface AskedAbout extends Pick<AppletPageData, 'channel' | 'record' | 'confirmSpend' | 'organizationName'> {
  /** Its presses are in a frame, where only the frame's own gate can count them. */
  readonly isFramed: boolean
  /** Remembers what the person has allowed an applet, until that is changed. */
  readonly kept?: ValueKeeper | undefined
}

type Refusal = Extract<DataPortResult<never>, { ok: false }>

const unused = (message: string): Refusal => ({ ok: false, error: { code: 'permission_denied', message } })
const NOT_ARCHIVED = unused('An app can archive only after somebody has pressed something in it. Nothing was archived.')
const ROWS = 'rows:'

/** Under what a yes to an organization is remembered. A source may call one as it likes, also by the id of a withheld table. */
const inOrganization = (home: string) => `in ${home}`

/** What the name of an action leads to. Colleagues can change that without changing the applet. */
const leadOf = ({ name, runs, target }: FlatSurfaceAction) => stableJson([name, runs, target])

/** What the action does; nothing where that stays within the applet. */
function deedOf({ name, runs, target }: FlatSurfaceAction): string | undefined {
  return runs === 'page' || isLeading(runs) ? undefined : stableJson([runs, target || name])
}

/**
 * What an action is given, as it is at this moment. An applet's code keeps the object, and could have it name another
 * organization once the person has been asked. Functions in it are left out.
 */
const asGivenNow = (input: unknown): unknown => plainCopy(input) ?? parseJson(jsonOf(input) ?? '')

/** The organization of a source that lies in another one than the applet. */
function homeElsewhere(source: AppletSource | undefined, { organizationId }: AppletRecord): string | undefined {
  const home = source && 'organization_id' in source ? source.organization_id : undefined
  return home === organizationId ? undefined : home
}

function makeChannel(about: AskedAbout): AppletChannel {
  const { channel, record, isFramed, confirmSpend, organizationName, kept } = about
  const { data, surface, events, tableOpens } = channel
  const startedAt = performance.now()
  const openedAt = () => shownSince(channel) ?? startedAt
  const hasBeenUsed = () => wasPageUsedSince(openedAt(), openedAt())
  /** By organization or table: the person is asked once for each. */
  const agreements = new Map<string, Promise<boolean>>()
  forgetOnPersonChange(agreements, (ofOthers) => ofOthers.clear())

  /** The actions that were declared when the person was asked, or had been asked. */
  let leads: Promise<readonly string[]> | undefined
  function leadsAsked() {
    leads ??= surface.listActions().then((actions) => actions.map(leadOf).toSorted())
    return leads
  }

  async function isAllowed(place: string, question: ReturnType<typeof recordsQuestion>): Promise<boolean> {
    await leadsAsked()
    const isAgreed = (await confirmSpend?.(question)) ?? false
    // Whoever has only gone on to another applet hasn't said no.
    if (!isAgreed && wasLeft(channel)) agreements.delete(place)
    return isAgreed
  }

  /** Whoever may see nothing there is asked like everybody else, or the page could tell by the answer, and by its time. */
  async function refusalOf(source: AppletSource | undefined): Promise<Refusal | undefined> {
    const home = homeElsewhere(source, record)
    if (!source || !home) return undefined
    const { tables, records } = trustFor(await channel.viewer(), record, home)
    const comesFirst = 'entity' in source ? records : tables
    if (comesFirst === 'nothing') return undefined
    const place = inOrganization(home)
    const ask = () => isAllowed(place, recordsQuestion(organizationName?.(home)))
    if (comesFirst === 'yes' && (await getOrMake(agreements, place, ask))) return undefined
    return unused(`"${source.alias}" lies in another organization than this page.`)
  }

  /**
   * What a source of the applet's own organization gives that the author of its page may not see. Only pages have to be asked
   * for: the code of components is checked when it is saved.
   */
  const withheldFromSome = async ({ alias }: AppletSource, isWrite = true) =>
    (isFramed && (await data.withheldFromSome?.(alias, isWrite))) || success([])

  async function isOpenToAll(source: AppletSource): Promise<boolean> {
    if (homeElsewhere(source, record)) return false
    const withheld = await withheldFromSome(source)
    return withheld.ok && withheld.data.length === 0
  }

  async function isTableAllowed(seen: string, name: string): Promise<boolean> {
    // The same files would also take what they read to another table, or give it to somebody else's agent.
    const { files, entry, sources, mandates, parentId } = record
    const asked = [seen, files, entry, sources, mandates, parentId, await leadsAsked()]
    const yes = `allowed/${await sha256Of(stableJson(asked))}`
    if ((await kept?.read(record.id, yes)) === true) return true
    const isAgreed = await isAllowed(seen, withheldTableQuestion(name, organizationName?.(record.organizationId)))
    // Where the storage is full, the person is asked again the next time.
    if (isAgreed) await kept?.write(record.id, yes, true).catch(() => {})
    return isAgreed
  }

  async function refusalOfRows(source: AppletSource | undefined, isWrite = true): Promise<Refusal | undefined> {
    if (!source || homeElsewhere(source, record)) return refusalOf(source)
    const withheld = await withheldFromSome(source, isWrite)
    if (!withheld.ok) return withheld
    const { alias } = source
    for (const { id, name, level } of withheld.data) {
      // Whoever becomes an admin sees more there than they have agreed to give.
      const seen = stableJson([id, level])
      if (await getOrMake(agreements, seen, () => isTableAllowed(seen, name || alias))) continue
      return unused(`Not everybody in this organization may see all of "${alias}".`)
    }
    return undefined
  }
  const sourceCalled = (alias: string) => record.sources.find((source) => source.alias === alias)
  const sourceOfTable = (tableId: string) =>
    record.sources.find((source) => 'table_id' in source && source.table_id === tableId)
  /**
   * What lies elsewhere, no applet of a stranger gets: its host answers with public rows, and with the viewer's own copies. A
   * question would only tell its author who they work for.
   */
  async function refusalOfAlias(alias: string, isWrite = true): Promise<Refusal | undefined> {
    const viewer = await channel.viewer()
    // While that is not certain, the host may find out before it answers that the applet is a colleague's.
    const isStrangers = !viewer.unsure && trustFor(viewer, record).records === 'never'
    return isStrangers ? undefined : refusalOfRows(sourceCalled(alias), isWrite)
  }

  /**
   * Without a yes, a page isn't even told what the tables are called there, and what the person may do with them. That holds
   * for whatever organization it names, or it would see to which of them the person belongs.
   */
  async function sources(): ReturnType<DataPort['sources']> {
    const listed = await data.sources()
    if (!listed.ok) return listed
    const told = listed.data.map(async (source) => {
      const { alias, kind } = source
      const home = homeElsewhere(sourceCalled(alias), record)
      return home === undefined || (await agreements.get(inOrganization(home))) ? source : { alias, label: alias, kind }
    })
    return { ...listed, data: await Promise.all(told) }
  }

  const unlessRefused = <Name extends Exclude<keyof DataPort, 'sources' | 'subscribe' | 'withheldFromSome'>>(
    name: Name,
    isWrite = true,
  ) =>
    (async (alias: string, ...given: unknown[]) =>
      (await refusalOfAlias(alias, isWrite)) ?? Reflect.apply(data[name], data, [alias, ...given])) as DataPort[Name]

  const askingPort: DataPort = {
    sources,
    columns: unlessRefused('columns', false),
    list: unlessRefused('list', false),
    get: unlessRefused('get', false),
    aggregate: unlessRefused('aggregate', false),
    create: unlessRefused('create'),
    update: unlessRefused('update'),
    archive: unlessRefused('archive'),
    restore: unlessRefused('restore'),
    subscribe(event, listener) {
      let stop = () => {}
      let isOver = false
      void refusalOfAlias(event.slice(ROWS.length), false).then((refusal) => {
        if (!refusal && !isOver) stop = data.subscribe(event, listener)
      })
      return () => {
        isOver = true
        stop()
      }
    },
  }

  /** Why the result of an action may not be kept in the table, or in the record, that is named for it. */
  async function refusalOfResult(into: unknown): Promise<Refusal | undefined> {
    const target = readRecordTarget(into)
    if (!target) return undefined
    if ('tableId' in target) return refusalOfRows(sourceOfTable(target.tableId))
    const tables = record.sources.filter((source) => 'table_id' in source)
    const areOpen = await Promise.all(tables.map(isOpenToAll))
    const open = tables.filter((_, at) => areOpen[at])
    const askedFor = tables.filter((_, at) => !areOpen[at])
    if (askedFor.length === 0) return undefined
    const rows = await Promise.all(open.map(({ alias }) => data.get(alias, target.recordId)))
    if (rows.some((row) => row.ok && row.data !== null)) return undefined
    // To look there for the record would tell whether the person may see it.
    const refusals = await Promise.all(askedFor.map((source) => refusalOfRows(source)))
    return refusals.find((refusal) => refusal !== undefined)
  }

  /** An action may write a row into one source, and keep its result in another. */
  const refusalOfAction = async (name: string, input: unknown, into: unknown) =>
    (name === WRITE_ROW && (await refusalOfAlias(textFieldOf(input, 'source')))) || refusalOfResult(into)

  /** For whoever doesn't ask by themselves: framed pages count the presses in their frames first. */
  const confirming: NonNullable<ActionOptions['confirm']> = async (action, input) => {
    // The applet's own page carries it out, or it leads on within the applet.
    if (action.runs === 'page' || isLeading(action.runs)) return undefined
    const home = homeOfAction(input, record)
    if ((await trustIn(asking, home)).act === 'use' && hasBeenUsed()) return undefined
    const isAgreed = await confirmSpend?.(actionQuestion(action, input, home, about))
    return isAgreed ? undefined : appletRefusal('not_confirmed', 'Not run.', { retryable: true })
  }

  /** As they were declared when the applet opened. Its buttons say what they did then. Unread ones can't be compared. */
  const declaredFirst = surface.listActions().catch((): readonly FlatSurfaceAction[] => [])

  /**
   * Another version of the applet may do something else by the same name: "Draft reminder" would send it. And a page that was
   * open meanwhile would give the new action what it was allowed to have.
   */
  async function refusalOfChanged(action: FlatSurfaceAction): Promise<AppletRefusal | undefined> {
    const before = (await declaredFirst).find(({ name }) => name === action.name)
    const deed = deedOf(action)
    const doesAnother = before !== undefined && deed !== undefined && deed !== deedOf(before)
    const mayGetOthers = leads && action.source !== 'catalog' && !(await leads).includes(leadOf(action))
    if (!doesAnother && !mayGetOthers) return undefined
    return appletRefusal('permission_denied', 'This app has changed. Open it anew to go on. Nothing was sent.')
  }

  const mayHaveToAsk = isFramed || record.sources.some((source) => homeElsewhere(source, record))
  const port = mayHaveToAsk ? askingPort : data
  const asking = changed(channel, {
    openedAt,
    data: isFramed
      ? port
      : changed(port, {
          archive: async (...row) => (hasBeenUsed() ? port.archive(...row) : NOT_ARCHIVED),
        }),
    ...(mayHaveToAsk && {
      ...(tableOpens && {
        tableOpens: async (tableId) =>
          (await refusalOf(sourceOfTable(tableId))) ? { ok: true, data: false } : tableOpens(tableId),
      }),
      events: changed(events, {
        async on(stream) {
          const refusal = stream.startsWith(ROWS) && (await refusalOfAlias(stream.slice(ROWS.length), false))
          if (refusal) throw appletRefusal(refusal.error.code, refusal.error.message).error
          return events.on(stream)
        },
      }),
    }),
    surface: changed(surface, {
      async runAction(name, given, by, options) {
        const input = asGivenNow(given)
        const refusal = await refusalOfAction(name, input, options?.into)
        if (refusal) return appletRefusal(refusal.error.code, refusal.error.message)
        const { confirm = confirming } = options ?? {}
        return surface.runAction(name, input, by, {
          ...options,
          confirm: async (action, seen) => (await refusalOfChanged(action)) ?? confirm(action, seen),
        })
      },
    }),
  })
  return asking
}

const channels = new WeakMap<AppletChannel, AppletChannel>()

/** One for all that shows an applet in one place, since the runs of what was there before go on. */
export function askingChannel(about: AskedAbout): AppletChannel {
  const asking = channels.get(about.channel) ?? makeChannel(about)
  channels.set(about.channel, asking)
  return asking
}
