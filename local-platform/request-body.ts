import type { Context } from 'hono'

/** A field's text. What is missing, is no text, or holds a character that the database cannot store reads as empty. */
export type Fields = (...path: string[]) => string

function fieldsOf(body: unknown): Fields {
  return (...path) => {
    const value = path.reduce<unknown>((holder, name) => Object(holder)[name], body)
    return typeof value === 'string' && !value.includes('\0') ? value : ''
  }
}

/** A body that cannot be read has no fields, and is refused for the first one it lacks. */
export const jsonFieldsOf = async (c: Context) => fieldsOf(await c.req.json().catch(() => undefined))

export const formOf = async (c: Context) => fieldsOf(Object.fromEntries(new URLSearchParams(await c.req.text())))
