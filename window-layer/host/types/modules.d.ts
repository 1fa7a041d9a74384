// The few calls that we make into libraries whose types are not published.

declare module 'gi://Secret?version=1' {
  import type Gio from 'gi://Gio?version=2.0'

  type Attributes = Record<string, string>
  type Done = (source: unknown, result: Gio.AsyncResult) => void
  interface Schema {
    readonly name: string
  }

  const Secret: {
    Schema: { new: (name: string, flags: number, attributes: Record<string, number>) => Schema }
    SchemaFlags: { DONT_MATCH_NAME: number }
    SchemaAttributeType: { STRING: number }
    SearchFlags: { ALL: number }
    COLLECTION_DEFAULT: string
    Error: { IS_LOCKED: number }
    error_get_quark(): number
    password_lookup(schema: Schema, attributes: Attributes, cancellable: null, done: Done): void
    password_lookup_finish(result: Gio.AsyncResult): string | null
    password_search(schema: Schema, attributes: Attributes, flags: number, cancellable: null, done: Done): void
    password_search_finish(result: Gio.AsyncResult): unknown[]
    password_store(
      schema: Schema,
      attributes: Attributes,
      collection: string,
      label: string,
      password: string,
      cancellable: null,
      done: Done,
    ): void
    password_store_finish(result: Gio.AsyncResult): boolean
  }
  export default Secret
}

declare module 'gi://GdkX11?version=3.0' {
  import type Gdk from 'gi://Gdk?version=3.0'

  const GdkX11: {
    X11Display: abstract new () => Gdk.Display
    X11Window: abstract new () => Gdk.Window
    x11_get_server_time(window: Gdk.Window): number
  }
  export default GdkX11
}

/** The port's types, which the wire shares, mention these types of Node's. The host never handles such a value. */
declare namespace NodeJS {
  type Platform = string
}
type AbortSignal = never
type Response = never
