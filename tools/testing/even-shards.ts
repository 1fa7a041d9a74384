import { statSync } from 'node:fs'
import { BaseSequencer, type TestSpecification } from 'vitest/node'

/** Journeys through the application, and the tests of the real window layer: of the latter, one table stands elsewhere. */
const takesLong = ({ moduleId }: TestSpecification) => /\/(journeys|window-layer\/real)\/.*\.window\./.test(moduleId)

/** The tests of the gallery are a few lines each, and check whole pages. */
const weightOf = ({ moduleId }: TestSpecification) =>
  statSync(moduleId).size + (moduleId.includes('/tools/gallery/') ? 15_000 : 0)

/**
 * Deals the test files out so that every shard has about as much to do: a file takes roughly as long as it is. Vitest
 * counts them only, and the run then waits for the shard that got the long ones.
 */
export class EvenShards extends BaseSequencer {
  override async shard(files: TestSpecification[]): Promise<TestSpecification[]> {
    const { index = 1, count = 1 } = this.ctx.config.shard ?? {}
    const sized = files.map((file) => ({ file, size: weightOf(file) }))
    // Every shard deals for itself, so all have to come to the same order.
    sized.sort((a, b) => b.size - a.size || (a.file.moduleId < b.file.moduleId ? -1 : 1))
    const shards = Array.from({ length: count }, () => ({ files: [] as TestSpecification[], size: 0 }))
    for (const { file, size } of sized) {
      const smallest = shards.reduce((least, shard) => (shard.size < least.size ? shard : least))
      smallest.files.push(file)
      smallest.size += size
    }
    return shards[index - 1]?.files ?? []
  }

  /** Vitest starts with the largest files. Some that are short take minutes, and the run would wait for them at its end. */
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files)
    return [...sorted.filter(takesLong), ...sorted.filter((file) => !takesLong(file))]
  }
}
