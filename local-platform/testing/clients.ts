import { PostgrestClient } from '@supabase/postgrest-js'
import type { Platform } from '../start'

/** The real REST client, for a token or as a visitor. */
export function restClient(
  { settings, fetch }: Platform,
  schema: string,
  token?: string,
  headers?: Record<string, string>,
) {
  return new PostgrestClient(`${settings.database}/rest/v1`, {
    schema: schema as 'public',
    fetch,
    retry: false,
    headers: { apikey: settings.publishableKey, ...(token && { authorization: `Bearer ${token}` }), ...headers },
  })
}

/** An answer's status and JSON, for one comparison. */
export async function told(asked: Promise<Response>) {
  const response = await asked
  const text = await response.text()
  return { status: response.status, body: text ? JSON.parse(text) : null }
}

export const posting = (body: unknown, headers?: Record<string, string>) => ({
  method: 'POST',
  body: JSON.stringify(body),
  headers,
})

/** A request to the auth service, as the desktop process sends it. */
export const askAuth = ({ settings, fetch }: Platform, path: string, body: unknown, token?: string) =>
  told(
    fetch(`${settings.database}/auth/v1${path}`, {
      ...(body !== undefined && posting(body)),
      headers: {
        apikey: settings.publishableKey,
        'x-supabase-api-version': '2024-01-01',
        ...(token && { authorization: `Bearer ${token}` }),
      },
    }),
  )
