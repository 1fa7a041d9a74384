import type { Relation, Schemas } from '../catalog'

export const identifier = (name: string) => `"${name.replaceAll('"', '""')}"`

export const tableName = ({ schema, name }: Pick<Relation, 'schema' | 'name'>) =>
  `${identifier(schema)}.${identifier(name)}`

/** A relation under the name it has in the statement. */
export interface Source {
  readonly relation: Relation
  readonly alias: string
}

/** Gathers the parameters of one statement while it is written. No value of a request becomes part of its text. */
export class Statement {
  readonly parameters: string[] = []
  #aliases = 0

  constructor(readonly schemas: Schemas) {}

  /** Sent as text and read by the database, so that a wrong value is refused in the database's own words. */
  value(text: string, type: string): string {
    return `$${this.parameters.push(text)}::text::${type}`
  }

  source(relation: Relation): Source {
    return { relation, alias: `r${++this.#aliases}` }
  }
}
