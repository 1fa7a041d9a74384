import { tellEach } from '@quendal/kit/listeners'
import type { KindDefinition, TableKindSource } from './kind-definition'

type RecordsListener = (change: unknown) => void

interface Hold {
  count: number
  readonly listeners: Set<RecordsListener>
  organizationId?: string
  leave?: () => void
}

interface Registry {
  getDefinition(kind: string): KindDefinition | undefined
  loadTableSource(): Promise<TableKindSource> | null
  invalidateTableKind(kind: string): void
}

/** Follows the tables whose records are on the page, as long as somebody shows them. */
export class TableHolds {
  readonly #holds = new Map<string, Hold>()

  constructor(private readonly registry: Registry) {}

  hold(kind: string, onRecords?: RecordsListener): () => void {
    const hold = this.#holds.get(kind) ?? { count: 0, listeners: new Set() }
    this.#holds.set(kind, hold)
    hold.count += 1
    if (onRecords) hold.listeners.add(onRecords)
    this.sync(kind)
    let holds = true
    return () => {
      if (!holds) return
      holds = false
      if (onRecords) hold.listeners.delete(onRecords)
      hold.count -= 1
      if (hold.count > 0) return
      hold.leave?.()
      this.#holds.delete(kind)
    }
  }

  /** Each table is joined anew once the next person has read it. */
  forgetPerson(): void {
    tellEach(this.#holds.values(), '[content-ir] a table could not be left', (hold) => {
      const { leave } = hold
      hold.leave = undefined
      hold.organizationId = undefined
      leave?.()
    })
  }

  /** Joins the channel of the table, once it is known whose it is. */
  async sync(kind: string): Promise<void> {
    const hold = this.#holds.get(kind)
    const facet = this.registry.getDefinition(kind)?.table
    const organizationId = facet?.organizationId
    if (!hold || !facet || !organizationId || hold.organizationId === organizationId) return
    hold.leave?.()
    hold.leave = undefined
    hold.organizationId = organizationId
    // A source that can't be loaded is told where the table itself is read.
    const source = await this.registry.loadTableSource()?.catch(() => null)
    const isCurrent = this.#holds.get(kind) === hold && hold.organizationId === organizationId && !hold.leave
    if (!source || !isCurrent) return
    hold.leave = source.joinTableLive(organizationId, facet.tableId, facet.optionsTableIds ?? [], {
      shape: () => this.registry.invalidateTableKind(kind),
      records(change) {
        for (const listener of [...hold.listeners]) listener(change)
      },
    })
  }
}
