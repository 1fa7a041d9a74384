import type { NewCookie } from '../../port'

// A semicolon or a control character would let a value write attributes of its own.
const BREAKS_LINE = /[;\p{Cc}]/u

/** The `Set-Cookie` line that sets the cookie; throws when its address may not set it. */
export function cookieLine(cookie: NewCookie): string {
  const { name, value, domain, path = '/', secure, httpOnly, sameSite = 'lax', expires } = cookie
  const { hostname, protocol } = new URL(cookie.address)
  if (!/^[^\s=]+$/.test(name) || !path.startsWith('/') || BREAKS_LINE.test(name + value + path)) {
    throw new Error(`"${name}" cannot be written as a cookie`)
  }
  if (domain !== undefined && !`.${hostname}`.endsWith(`.${domain.replace(/^\./, '').toLowerCase()}`)) {
    throw new Error(`${hostname} may not set a cookie for ${domain}`)
  }
  if (secure && protocol !== 'https:') throw new Error(`only an https address may set the secure cookie "${name}"`)
  return [
    `${name}=${value}`,
    `Path=${path}`,
    `SameSite=${sameSite}`,
    domain !== undefined && `Domain=${domain}`,
    secure && 'Secure',
    httpOnly && 'HttpOnly',
    expires !== undefined && `Expires=${new Date(expires * 1000).toUTCString()}`,
  ]
    .filter(Boolean)
    .join('; ')
}
