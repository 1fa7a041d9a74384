import type { DataPortError, DataPortResult, DataPortRow } from '@quendal/data/entity'
import type { RowValues } from '@quendal/data/entity/data-port/contract'
import { rowWriterOf } from '@quendal/data/query'
import { remember } from '@quendal/data/remember'
import { portRowSource } from '@quendal/records/data-port'
import { useEffect, useMemo, useState } from 'react'
import { type AppletError, type AppletResult, toAppletError } from '../../contract'
import { appletErrorOf } from '../../jobs/refusals'
import { withinReadLimit, withWriteLimits } from '../../jobs/write-limit'
import { announce } from '../frame/announce'
import { type AppletFrameContext, useFrame } from '../frame/context'
import { AppletWriteRefused, quietAnnouncedRefusals } from './write-refused'

/** Each write settles when the store has saved it. One that is refused throws `AppletWriteRefused`. */
export interface RowWrites {
  create(values: RowValues): Promise<Saved<DataPortRow>>
  /** Without a version, the row must still be as the page shows it. */
  update(id: string, patch: RowValues, baseVersion?: number): Promise<Saved<DataPortRow>>
  archive(id: string): Promise<Saved<unknown>>
  restore(id: string): Promise<Saved<unknown>>
}

interface Saved<Data> {
  readonly ok: true
  readonly data: Data
}

const GONE: DataPortError = { code: 'not_found', message: 'This record is not here any more.' }

/** By field, the latest change of it that was made on this page, whatever has come of that. */
const latestChanges = new WeakMap<object, Map<string, RowValues>>()

type Write<Data> = () => Promise<DataPortResult<Data>>

/** The writes of one source. Each refusal is told to the person, whether or not the applet looks at it. */
export function rowWritesOf(
  frame: AppletFrameContext,
  alias: string,
  heard: { begins(): void; ends(error: AppletError | null): void },
): RowWrites {
  const { channel, queryClient, dataScope } = frame
  const writer = rowWriterOf(queryClient, withWriteLimits(portRowSource(queryClient, dataScope, alias)))
  const changes = latestChanges.get(queryClient) ?? new Map<string, RowValues>()
  latestChanges.set(queryClient, changes)

  async function updateAsItIs(id: string, patch: RowValues): Promise<DataPortResult<DataPortRow>> {
    const row = await withinReadLimit(channel.data.get(alias, id))
    if (!row.ok) return row
    return row.data ? writer.update(id, patch, { baseVersion: row.data._version }) : { ok: false, error: GONE }
  }

  async function outcomeOf<Data>(write: Write<Data>): Promise<AppletResult<Data>> {
    heard.begins()
    let error: AppletError | null = null
    try {
      const result = await write()
      if (result.ok) return result
      error = appletErrorOf(result.error)
    } catch (thrown) {
      error = toAppletError(thrown)
    } finally {
      heard.ends(error)
    }
    return { ok: false, error }
  }

  async function run<Data>(
    where: string,
    write: Write<Data>,
    writeOver?: () => Promise<AppletResult>,
  ): Promise<Saved<Data>> {
    const result = await outcomeOf(write)
    if (result.ok) return result
    announce(frame, result.error, where, result.error.code === 'stale_write' ? writeOver : undefined)
    throw new AppletWriteRefused(result.error, where)
  }

  function update(id: string, patch: RowValues, baseVersion?: number): Promise<Saved<DataPortRow>> {
    const where = `update(${alias})`
    const keyOf = (field: string) => JSON.stringify([alias, id, field])
    for (const field of Object.keys(patch ?? {})) remember(changes, keyOf(field), patch)

    async function change(): Promise<DataPortResult<DataPortRow>> {
      const result = await writer.update(id, patch, { baseVersion })
      const isUnread = !result.ok && result.error.code === 'stale_read' && baseVersion === undefined
      return isUnread ? updateAsItIs(id, patch) : result
    }
    /**
     * Tries it again, over what somebody else has written. The applet doesn't see the result, so the person is told of
     * another refusal.
     */
    async function writeOver(): Promise<AppletResult> {
      // What was changed here since is saved, or has a notice of its own.
      const left = Object.entries(patch).filter(([field]) => changes.get(keyOf(field)) === patch)
      if (left.length === 0) return { ok: true, data: null }
      const result = await outcomeOf(() => updateAsItIs(id, Object.fromEntries(left)))
      if (!result.ok) announce(frame, result.error, where, writeOver)
      return result
    }
    return run(where, change, writeOver)
  }

  return {
    create: (values) => run(`create(${alias})`, () => writer.create(values)),
    update,
    archive: (id) => run(`archive(${alias})`, () => writer.archive(id)),
    restore: (id) => run(`restore(${alias})`, () => writer.restore(id)),
  }
}

export function useRowWrites(alias: string) {
  const frame = useFrame()
  const [writing, setWriting] = useState(0)
  const [writeError, setWriteError] = useState<AppletError | null>(null)
  useEffect(() => quietAnnouncedRefusals(), [])
  const writes = useMemo(
    () =>
      rowWritesOf(frame, alias, {
        begins: () => setWriting((count) => count + 1),
        ends(error) {
          setWriting((count) => count - 1)
          setWriteError(error)
        },
      }),
    [frame, alias],
  )
  return { ...writes, saving: writing > 0, writeError }
}
