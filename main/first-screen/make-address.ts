// The addresses of the web site's pages on which a person makes an app.
import { type Place, parseAddress } from '../places'
import { isAppId } from '../pointer'

const LONGEST_IDEA = 2000
const ID_SHAPE = /^[0-9a-f-]{36}$/i

export const APPLETS_PATH = '/intelligence/applets'

export function makeAddress(builder: string, idea: string, companyId: string | null | undefined): URL {
  const address = new URL(builder)
  const prompt = idea.trim().slice(0, LONGEST_IDEA)
  if (prompt) address.searchParams.set('prompt', prompt)
  if (companyId && ID_SHAPE.test(companyId)) address.searchParams.set('org', companyId)
  return address
}

export function makePlaces(origin: string): Place[] {
  return ['/make/app', '/organizations', APPLETS_PATH].map((prefix) => ({ origin, prefix }))
}

/** The app that was just made: the make pages end by going to its shared link. */
export function madeAppAt(address: string, origin: string): string | null {
  const url = parseAddress(address)
  const app = url?.origin === origin ? /^\/app\/([^/]+)\/?$/.exec(url.pathname)?.[1] : null
  return isAppId(app) ? app : null
}

/** The id of the Applet whose page this is. */
export function appletAt(address: string): string | null {
  const path = parseAddress(address)?.pathname ?? ''
  const id = path.startsWith(`${APPLETS_PATH}/`) ? path.slice(APPLETS_PATH.length + 1).split('/')[0] : undefined
  return id !== undefined && ID_SHAPE.test(id) ? id : null
}
