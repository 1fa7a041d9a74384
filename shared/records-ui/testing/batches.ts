import { mapData } from '@quendal/data/results'
import type { RecordsClient } from '@quendal/records'

/** Begins imports whose batches are small, so that a few rows make several. */
export const inBatchesOf =
  (rows_per_call: number, { importBegin }: RecordsClient): RecordsClient['importBegin'] =>
  async (beginning) =>
    mapData(await importBegin(beginning), (begun) => ({ ...begun, rows_per_call }))
