// All that the chat service is told: its address, and the appearance in a cookie.
import { YEAR_SECONDS } from '@quendal/auth/organization-cookie'
import { textOf } from '@quendal/kit/unknown-value'
import type { NewCookie } from '@quendal/window-layer/port'
import type { OpenedChat } from '../published-apps'

/** An app that was stored long ago may name only the assistant. */
export function chatAddress(chatOrigin: string, { app, assistant }: Pick<OpenedChat, 'app' | 'assistant'>): string {
  const address = new URL('/', chatOrigin)
  if (app) address.searchParams.set('app', app)
  else if (assistant) address.searchParams.set('agent', textOf(assistant))
  return address.href
}

export function themeCookie(chatOrigin: string, dark: boolean, now: number): NewCookie {
  const { hostname } = new URL(chatOrigin)
  const labels = hostname.split('.')
  return {
    address: `${chatOrigin}/`,
    name: 'theme',
    value: dark ? 'dark' : 'light',
    domain: labels.length > 2 ? `.${labels.slice(1).join('.')}` : hostname,
    path: '/',
    secure: true,
    sameSite: 'lax',
    expires: Math.floor(now / 1000) + YEAR_SECONDS,
  }
}
