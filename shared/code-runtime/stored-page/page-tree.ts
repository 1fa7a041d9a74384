// The stored form of a page file: what the publisher makes of its markup and its small expression language.

/** Line and column. */
export type SourcePlace = readonly [line: number, column: number]

export type NamedExpression = readonly [name: string, value: PageExpression]

export type PageParameter =
  | { readonly kind: 'id'; readonly n: string }
  /** Binds each local name to that key of the argument. */
  | { readonly kind: 'names'; readonly names: readonly (readonly [key: string, local: string])[] }

export type PageExpression =
  | { readonly k: 'lit'; readonly v: string | number | boolean | null }
  | { readonly k: 'id' | 'hook'; readonly n: string }
  | { readonly k: 'mem'; readonly o: PageExpression; readonly p: string; readonly opt?: boolean }
  | { readonly k: 'idx'; readonly o: PageExpression; readonly i: PageExpression; readonly opt?: boolean }
  | { readonly k: 'un'; readonly op: string; readonly a: PageExpression }
  | { readonly k: 'log' | 'bin'; readonly op: string; readonly a: PageExpression; readonly b: PageExpression }
  | { readonly k: 'cond'; readonly c: PageExpression; readonly a: PageExpression; readonly b: PageExpression }
  | { readonly k: 'tpl'; readonly q: readonly string[]; readonly e: readonly PageExpression[] }
  | { readonly k: 'arr'; readonly items: readonly PageExpression[] }
  | { readonly k: 'obj'; readonly props: readonly NamedExpression[] }
  | { readonly k: 'fn'; readonly ps: readonly PageParameter[]; readonly body: PageExpression }
  | { readonly k: 'cn'; readonly a: readonly PageExpression[] }
  | { readonly k: 'fmt'; readonly f: string; readonly a: readonly PageExpression[] }
  | { readonly k: 'objfn'; readonly f: string; readonly a: PageExpression }
  | { readonly k: 'jsx'; readonly n: PageTreeNode }
  | {
      readonly k: 'call'
      readonly o: PageExpression
      readonly m: string
      readonly a: readonly PageExpression[]
      readonly opt?: boolean
    }

interface PlacedInSource {
  readonly at?: SourcePlace
  readonly to?: SourcePlace
}

export type PageTreeNode = PlacedInSource &
  (
    | { readonly t: 'text'; readonly v: string }
    /** A note that the publisher put in place of something it refused. */
    | { readonly t: 'stand'; readonly msg: string }
    | { readonly t: 'x'; readonly e: PageExpression }
    | { readonly t: 'frag'; readonly kids: readonly PageTreeNode[] }
    | {
        readonly t: 'el'
        readonly tag: string
        readonly props: readonly NamedExpression[]
        readonly kids: readonly PageTreeNode[]
      }
    | {
        /** A part of the site, a part of the file's browser code, or a component of the file. */
        readonly t: 'prim' | 'island' | 'comp'
        readonly name: string
        readonly props: readonly NamedExpression[]
        readonly kids: readonly PageTreeNode[]
      }
  )

export interface PageComponent {
  readonly ps: readonly PageParameter[]
  /** Evaluated in order; each sees the ones before it. */
  readonly lets: readonly NamedExpression[]
  readonly root?: PageTreeNode | null
}

export interface PageClientCode {
  readonly source: string
  /** Where the default export statement begins, where its expression begins, and where it ends. */
  readonly defaultAt?: readonly [start: number, expression: number, end: number]
  /** The names of the parts that this code draws. */
  readonly islands: readonly string[]
  readonly hooks: readonly string[]
  /** Why the publisher refused the code. */
  readonly refused?: string
}

export interface PageTree {
  readonly main: PageComponent
  readonly components: Readonly<Record<string, PageComponent>>
  readonly client?: PageClientCode | null
}
