// The one place that says what an applet may do to the person in front of it, and what has to come first. Whoever serves
// or draws an applet asks here, and decides nothing about it alone.
import type { AppletChannel, AppletViewer } from './channel'
import type { AppletRecord } from './record'

/** What has to come first. */
export interface Trust {
  /** Before it reads or writes rows of tables. `yes`: the viewer has said so, once. */
  readonly tables: 'nothing' | 'yes' | 'never'
  /** The same for the platform's own records, of which a source answers all that the viewer may see. */
  readonly records: 'nothing' | 'yes' | 'never'
  /** Before a framed page saves anything. `use`: somebody has pressed or typed something in it. */
  readonly save: 'nothing' | 'use'
  /** Before it acts outside of itself. `press`: a press for this alone, and a yes to a question that its author has not written. */
  readonly act: 'use' | 'press'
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
  // While it loads, an applet would do and spend what nobody has agreed to.
  act: 'use',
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
  /**
   * The same with what lies in another organization, where its author need not belong. They may work there, or as its client
   * see what is about them. Whoever does neither gets the same answer, or the author could tell for whom else they work.
   */
  ownElsewhere: { ...OWN, tables: 'yes', records: 'yes', act: 'press' },
  /** An applet of somebody else, with its own tables and with the copies that a visitor gets of them. */
  strangers: STRANGERS,
  /** The same with what lies in another organization, whoever the viewer is there. */
  strangersElsewhere: { ...STRANGERS, tables: 'never' },
  /** Guests belong to no organization, and have nothing to lose yet. */
  guests: { ...OWN, code: 'never', offers: 'never' },
} satisfies Readonly<Record<string, Trust>>

/** `home` is the organization in which that lies what the applet reaches for: its own, unless another is named. */
export function trustFor(
  { guest, organizationIds, unsure }: Pick<AppletViewer, 'guest' | 'organizationIds' | 'unsure'>,
  { organizationId }: Pick<AppletRecord, 'organizationId'>,
  home = organizationId,
): Trust {
  const isHome = home === organizationId
  if (organizationIds.includes(organizationId)) return isHome ? TRUST.own : TRUST.ownElsewhere
  if (guest && !unsure) return TRUST.guests
  return isHome ? TRUST.strangers : TRUST.strangersElsewhere
}

/** What the applet of this channel may do. `home` as above. */
export const trustIn = async (
  { viewer, record }: Pick<AppletChannel, 'viewer' | 'record'>,
  home?: string,
): Promise<Trust> => trustFor(...(await Promise.all([viewer(), record()])), home)
