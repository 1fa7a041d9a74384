import { textOf } from '@quendal/kit/unknown-value'
import { elementsOf, fieldsOf, filledText, shownText } from '../outside-values'
import { isHttpsAddress, type Place, placeFrom } from '../places'

/** The path on the platform's web site through which a company site's sign-in passes. */
export const CARRY_HOP = '/api/org-space/carry'

export interface OpenedChat {
  readonly on: boolean
  /** The app's id; a company site has none. */
  readonly app?: string
  /** An agent's id, just as the platform gave it. */
  readonly assistant?: unknown
  readonly sharedWithCompany?: true
}

/** An app as the platform publishes it. `apps.json` stores it as "answer"; a company site lacks the optional fields. */
export interface Opened {
  readonly name: string
  readonly iconUrl: string | null
  readonly applet: string | null
  readonly kind?: string | null
  readonly page?: string | null
  readonly companyHost: string | null
  readonly companyId: string | null
  readonly companySlug?: string | null
  readonly companyName?: string | null
  readonly start: string
  /** Where the app's window may go. */
  readonly places: readonly Place[]
  /** What its frames may load; null when it was published without such a list. */
  readonly frames?: readonly Place[] | null
  /** Changes when what the app shows changes. */
  readonly revision?: string | null
  readonly chat: OpenedChat
  /** Company sites only: the company's app through which the site signs in. */
  readonly signInApp?: string | null
  /** Company sites only: why there is no `signInApp`. */
  readonly signInProblem?: string
}

export type SignInApp = { readonly app: string } | { readonly problem: string }

/** An answer can list tens of thousands. Each that is told takes its time, and more than these say nothing new. */
const MOST_TOLD = 10

/** Hears the first places that were published and are none, as "<origin> <prefix>". */
export type OnDropped = (place: string) => void

export function appAnswerAddress(platform: string, app: string): string {
  return `${platform}/api/company-app/apps/${encodeURIComponent(app)}`
}

/** Reads the platform's JSON for an app; throws when that is another app's, or cannot be opened. */
export function openedFrom(json: unknown, app: string, platform: string, onDropped: OnDropped): Opened {
  const address = appAnswerAddress(platform, app)
  const sent = fieldsOf(json)
  const { name, start } = sent
  if (sent.id !== app) throw new Error(`${address} answered for app ${textOf(sent.id)}`)
  if (typeof name !== 'string' || typeof start !== 'string' || !isHttpsAddress(start)) {
    throw new Error(`${address} answered without a usable name and https start`)
  }
  const company = fieldsOf(sent.company)
  const chat = fieldsOf(sent.chat)
  const slug = textLike(company.slug, /^[a-z0-9-]{1,80}$/)
  const icon = filledText(sent.icon_url) ?? (slug && `${platform}/api/company-app/icon/${slug}/192`)
  return {
    name: shownText(name),
    iconUrl: icon !== null && isHttpsAddress(icon) ? icon : null,
    applet: filledText(sent.applet),
    kind: filledText(sent.kind),
    page: filledText(sent.page),
    companyHost: filledText(company.host),
    companyId: textLike(company.id, /^[0-9a-f-]{36}$/i),
    companySlug: slug,
    companyName: shownText(company.name).trim().slice(0, 120) || null,
    start,
    places: [...placesFrom(sent.inside, onDropped), ...placesFrom(sent.always_allowed, onDropped)],
    frames: Array.isArray(sent.frames) ? placesFrom(sent.frames, onDropped) : null,
    revision: filledText(sent.revision)?.slice(0, 200) ?? null,
    chat: {
      on: chat.on === true,
      app,
      ...(chat.assistant ? { assistant: chat.assistant } : {}),
      ...(chat.shared_with_company === true && { sharedWithCompany: true }),
    },
  }
}

/** The platform publishes nothing for a company site, so this is made up here. */
export function siteOpened(origin: string, platform: string, signIn: SignInApp): Opened {
  const { host } = new URL(origin)
  return {
    name: host,
    iconUrl: null,
    applet: null,
    companyHost: host,
    companyId: null,
    start: `${origin}/`,
    places: [
      { origin, prefix: '' },
      { origin: platform, prefix: CARRY_HOP },
    ],
    chat: { on: false },
    ...('app' in signIn ? { signInApp: signIn.app } : { signInApp: null, signInProblem: signIn.problem }),
  }
}

function placesFrom(list: unknown, onDropped: OnDropped): Place[] {
  let dropped = 0
  return elementsOf(list).flatMap((element) => {
    const { origin, prefix } = fieldsOf(element)
    const place = placeFrom(origin, prefix)
    if (!place && ++dropped <= MOST_TOLD) onDropped(`${textOf(origin ?? '')} ${textOf(prefix ?? '')}`)
    return place ?? []
  })
}

function textLike(value: unknown, form: RegExp): string | null {
  return typeof value === 'string' && form.test(value) ? value : null
}
