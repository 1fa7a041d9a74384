import { base64UrlEncode } from '../base64url'

/** An unsigned token with this payload. */
export const tokenWith = (payload: unknown) =>
  `e30.${base64UrlEncode(new TextEncoder().encode(JSON.stringify(payload)))}.x`

/** A token of this person that expires in so many seconds. */
export const tokenFor = (sub: string, secondsLeft = 3600, claims: object = {}) =>
  tokenWith({ sub, exp: Math.floor(Date.now() / 1000) + secondsLeft, ...claims })
