/** An applet as its author saves it. Its columns have the names that the database gives them. */
export interface DemoApplet {
  /** The id of the published app. */
  readonly slug: string
  readonly name: string
  /** The file that runs. Without one, the layout draws the applet. */
  readonly entry?: string
  readonly layout_config?: {
    readonly kind: string
    readonly job: string
    readonly options?: Readonly<Record<string, unknown>>
  }
  readonly pages?: readonly {
    readonly path: string
    readonly title: string
    readonly file: string
    readonly parent?: string
  }[]
  /** The tables that it reads and writes. */
  readonly sources?: readonly { readonly alias: string; readonly [member: string]: unknown }[]
  /** Its AI jobs. */
  readonly mandates?: readonly { readonly alias: string; readonly key: string }[]
}
