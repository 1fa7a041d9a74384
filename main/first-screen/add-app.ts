/*
 * Turns pasted text into an opened app, or into a sentence that says why not. The text becomes a
 * pointer, `checkLink` asks the platform about it, and only a pointer that passes reaches the
 * opener. A site is checked through its company's sign-in app, any other pointer by reading the
 * app itself, then comparing the typed host and, for a workspace app, the person's list.
 */
import type { Refusal } from '@quendal/bridges/contract'
import { messageOf } from '@quendal/kit/message-of'
import type { AccountSwitch } from '../account'
import type { ListedApp, PersonList } from '../app-list'
import type { Opener } from '../opening'
import { parseAddress } from '../places'
import { type AppPointer, type Pointer, parsePasted, pointerKey, sharedLinkHost } from '../pointer'
import { ACCOUNT_KEY, profileName } from '../profile-session'
import { appsWereNotRead, companySignInApp, type Opened, readOpened } from '../published-apps'
import { statusOf } from '../requests'
import type { Services } from '../services'
import type { FirstScreenWindow } from './first-screen-window'

const NOT_OURS = 'Not an Quendal app link.'
const NOT_CHECKED = 'Couldn’t check this link. Try again.'

export interface AddAppHost extends Pick<Services, 'layer' | 'addresses' | 'installed' | 'signIn' | 'record'> {
  readonly firstScreen: FirstScreenWindow
  readonly accountSwitch: AccountSwitch
  readonly personList: PersonList
  readonly opener: Opener
}

/**
 * A null name still means that the link passed; it only leaves `addApp` with no name to note.
 */
type Checked = { readonly refused: string } | { readonly name: string | null }

/** Opens what the person typed, once the platform has said that it is an app for them. */
export async function addApp(host: AddAppHost, text: unknown): Promise<Refusal> {
  const { installed, firstScreen, accountSwitch, opener } = host
  if (firstScreen.mode !== 'add') return 'Open Add App first.'
  const pointer = typeof text === 'string' ? parsePasted(text) : null
  // The type is tested again because a null pointer alone does not tell the compiler that `text`
  // is a string below.
  if (typeof text !== 'string' || !pointer) return 'Not an app link.'
  const checked = await checkLink(host, pointer, sharedLinkHost(text))
  if ('refused' in checked) return checked.refused

  const key = pointerKey(pointer)
  const app = installed.get(key)
  // The name only fills a gap: one from the entry or from its answer wins, and a held app is left
  // alone.
  if (checked.name && !accountSwitch.isHeld(key) && !app?.name && !app?.answer?.name) {
    // The order of the spread matters. An installed app keeps its own `open` and pointer, since
    // `...app` comes after those defaults, while the checked name comes last and replaces the
    // empty one.
    installed.upsert({ key, pointer, open: false, ...app, name: checked.name })
  }
  opener.open(pointer)
  return null
}

async function checkLink(host: AddAppHost, pointer: Pointer, typedHost: string | null): Promise<Checked> {
  const { layer, addresses, signIn, record, personList } = host
  const profile = signIn.accountWide ? layer.profile(profileName(ACCOUNT_KEY)) : null
  if (pointer.kind === 'site') {
    const found = await companySignInApp(layer, addresses.web, new URL(pointer.origin).host, profile)
    if ('app' in found) return { name: null }
    // If the platform still gives the person's list, it can be reached, and does not know this site.
    const unreachable = appsWereNotRead(found) && (await personList.read()).list === null
    return { refused: unreachable ? NOT_CHECKED : NOT_OURS }
  }

  let opened: Opened
  try {
    opened = await readOpened(layer, pointer, addresses.web, () => {}, profile)
  } catch (error) {
    // These statuses are final answers about the app or the person. Anything else says nothing
    // about the link, so it is recorded and the person is asked to try again.
    const status = statusOf(error)
    if (status === 404) return { refused: 'No app at this link.' }
    if (status === 401 || status === 403) return { refused: 'This app isn’t open to you.' }
    record({ what: 'link-not-checked', message: messageOf(error) })
    return { refused: NOT_CHECKED }
  }
  if (typedHost !== null && !isHostOfApp(typedHost, addresses.web, opened)) return { refused: NOT_OURS }
  if (signIn.accountWide && opened.kind === 'workspace') {
    // A list that was not read counts as empty here, so the app is refused then too.
    const { list } = await personList.read()
    if (!isOnTheTeam(pointer, opened, list ?? [])) return { refused: 'This app is for its company’s team.' }
  }
  return { name: opened.name }
}

/** Compares the host names alone, since people share links without a port. */
function isHostOfApp(typedHost: string, web: string, { companyHost, start }: Opened): boolean {
  const addresses = [web, start, ...(companyHost ? [`https://${companyHost}`] : [])]
  return addresses.some((address) => parseAddress(address)?.hostname === typedHost)
}

function isOnTheTeam({ app }: AppPointer, { companyId, companySlug }: Opened, list: readonly ListedApp[]): boolean {
  // A company with id c1 and slug acme gives workspace:c1 and workspace:acme; a row that suggests
  // either one, or that is the app itself, puts the person on the team.
  const suggestions = [companyId, companySlug].flatMap((company) => (company ? [`workspace:${company}`] : []))
  return list.some(({ id, suggestion }) => id === app || (suggestion !== undefined && suggestions.includes(suggestion)))
}
