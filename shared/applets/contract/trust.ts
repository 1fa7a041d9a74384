// The one place that says what an applet may do to the person in front of it, and what has to come first. Whoever serves
// or draws an applet asks here, and decides nothing about it alone.
import type { AppletChannel, AppletViewer } from './channel'
import type { AppletRecord } from './record'

/** What has to come first. */
export interface Trust {
  /** Before it reads or writes rows of tables. `yes`: the viewer has said so, once. */
  readonly tables: 'nothing' | 'yes'
  /** The same for the platform's own records, of which a source answers all that the viewer may see. */
  readonly records: 'nothing' | 'yes' | 'never'
  /** Before a framed page saves anything. `use`: somebody has pressed or typed something in it. */
  readonly save: 'nothing' | 'use'
  /** Before it acts outside of itself. `press`: a press for this alone, and a yes to a question that its author has not written. */
  readonly act: 'nothing' | 'press'
  /** Before it runs what costs something. */
  readonly spend: 'use' | 'press'
  /** Before its code runs in the page itself, beside the person's sign-in. */
  readonly code: 'nothing' | 'never'
  /** Before what it shows may offer changes that are made in the viewer's name. */
  readonly offers: 'nothing' | 'never'
}

const OWN: Trust = {
  tables: 'nothing',
  records: 'nothing',
  save: 'nothing',
  act: 'nothing',
  // While it loads, a page would spend what nobody has agreed to.
  spend: 'use',
  code: 'nothing',
  offers: 'nothing',
}

/** Anybody can publish an applet. */
const STRANGERS: Trust = {
  tables: 'nothing',
  records: 'never',
  save: 'use',
  act: 'press',
  spend: 'press',
  code: 'never',
  offers: 'never',
}

const TRUST = {
  /** An applet of one of the viewer's organizations, whoever of their colleagues has made it. */
  own: OWN,
  /** The same with what lies in another of their organizations, where its author need not belong. */
  ownElsewhere: { ...OWN, tables: 'yes', records: 'yes' },
  /** An applet of somebody else, with its own tables and with the copies that a visitor gets of them. */
  strangers: STRANGERS,
  /** The same with what lies in one of the viewer's organizations. */
  strangersElsewhere: { ...STRANGERS, tables: 'yes' },
  /** Guests belong to no organization, and have nothing to lose yet. */
  guests: { ...OWN, code: 'never', offers: 'never' },
} satisfies Readonly<Record<string, Trust>>

/** `home` is the organization in which that lies what the applet reaches for: its own, unless another is named. */
export function trustFor(
  { guest, organizationIds }: Pick<AppletViewer, 'guest' | 'organizationIds'>,
  { organizationId }: Pick<AppletRecord, 'organizationId'>,
  home = organizationId,
): Trust {
  const isElsewhere = home !== organizationId && organizationIds.includes(home)
  if (organizationIds.includes(organizationId)) return isElsewhere ? TRUST.ownElsewhere : TRUST.own
  if (guest) return TRUST.guests
  return isElsewhere ? TRUST.strangersElsewhere : TRUST.strangers
}

/**
 * `isAmongStrangers`: the applet is shown inside one of somebody else, which may have brought it under a press that was
 * meant for something else.
 */
export async function trustIn(
  channel: Pick<AppletChannel, 'viewer' | 'record'>,
  { isAmongStrangers = false }: { readonly isAmongStrangers?: boolean | undefined } = {},
): Promise<Trust> {
  const [viewer, record] = await Promise.all([channel.viewer(), channel.record()])
  const trust = trustFor(viewer, record)
  const { save, act, spend } = STRANGERS
  return isAmongStrangers ? { ...trust, save, act, spend } : trust
}
