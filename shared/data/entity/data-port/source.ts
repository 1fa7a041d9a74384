import { tellEach } from '@quendal/kit/listeners'
import { mapData } from '../../results'
import type { RecordsResult } from '../../types'
import type { EntityClient } from '../client'
import { ENTITY_LOG } from '../log'
import type { EntityColumns, EntityRow, EntityRows } from '../types'
import { type SharedRead, sharedRead } from './shared-read'

/** One data source of an applet over an entity type. */
export interface EntitySourceAlias {
  readonly kind: 'entity'
  readonly token: string
  /** Binds the source to this organization. */
  readonly organizationId?: string
  /** One of the entity type's views. */
  readonly view?: string
  readonly label?: string
}

/** What a port remembers of one alias. */
export class EntitySource {
  readonly columns: SharedRead<RecordsResult<EntityColumns>>
  /** Told when a row of an organization turns up that the alias had not shown before. */
  readonly newOrganizationListeners = new Set<() => void>()
  readonly #organizationOfRow = new Map<string, string>()
  readonly #organizations = new Set<string>()
  #turn: { readonly ids: Set<string>; readonly result: Promise<RecordsResult<EntityRows>> } | undefined

  constructor(
    readonly alias: string,
    readonly declared: EntitySourceAlias,
    private readonly client: EntityClient,
  ) {
    this.columns = sharedRead(() => client.columns(declared.token, declared.organizationId))
  }

  /** Notes to which organizations the rows belong, and returns the result unchanged. */
  noted<Data extends EntityRows>(result: RecordsResult<Data>): RecordsResult<Data> {
    const known = this.#organizations.size
    for (const { id, organization_id } of result.ok ? result.data.rows : []) {
      if (typeof id !== 'string' || typeof organization_id !== 'string') continue
      this.#organizationOfRow.set(id, organization_id)
      this.#organizations.add(organization_id)
    }
    if (this.#organizations.size > known) {
      tellEach(this.newOrganizationListeners, `${ENTITY_LOG} a live list of ${this.alias} threw`, (tell) => tell())
    }
    return result
  }

  shownOrganizations(): string[] {
    return [...this.#organizationOfRow.values()]
  }

  /** The row unless it is gone or archived. All that are asked for in one turn come in one read. */
  async get(id: string): Promise<RecordsResult<EntityRow | null>> {
    // The database returns ids in lower case.
    const wanted = id.toLowerCase()
    this.#turn ??= this.#nextTurn()
    this.#turn.ids.add(wanted)
    return mapData(
      await this.#turn.result,
      ({ rows }) => rows.find((row) => row.id === wanted && row._state?.archived !== true) ?? null,
    )
  }

  #nextTurn() {
    const ids = new Set<string>()
    const result = Promise.resolve().then(async () => {
      this.#turn = undefined
      return this.noted(await this.client.get(this.declared.token, [...ids]))
    })
    return { ids, result }
  }
}
