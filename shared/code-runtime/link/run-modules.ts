import { fieldOf } from '@quendal/kit/unknown-value'
import type { CodeGraph, CompiledModule } from '../transform'
import { valuesFor } from './free-names'
import type { LinkScope } from './link-scope'
import { isRelative, resolveRelative } from './relative-paths'

interface ModuleRecord {
  exports: unknown
}

/** Runs the files of a component, each at most once, from the entry on. */
export class ModuleRunner {
  /** The file that runs now, or that failed. */
  currentFile: string

  readonly #graph: CodeGraph
  readonly #scope: LinkScope
  readonly #records = new Map<string, ModuleRecord>()
  #candidate: unknown

  constructor(graph: CodeGraph, scope: LinkScope) {
    this.#graph = graph
    this.#scope = scope
    this.currentFile = graph.entry
  }

  /** What the entry exports by default; without that, the value of the candidate. */
  component(candidate: string | undefined): unknown {
    const exports = this.#run(this.#graph.entry, candidate)
    return fieldOf(exports, 'default') ?? this.#candidate
  }

  #run(file: string, candidate?: string): unknown {
    const known = this.#records.get(file)
    if (known) return known.exports
    const module = this.#graph.modules.get(file)
    const record: ModuleRecord = { exports: {} }
    // Files that require each other get what there is so far.
    this.#records.set(file, record)
    if (!module) return record.exports

    const requiring = this.currentFile
    this.currentFile = file
    const values = valuesFor(module, this.#scope)
    const run = new Function(...values.keys(), 'require', 'module', 'exports', bodyOf(module, candidate))
    const require = (path: string) => this.#require(file, path)
    const answer: unknown = run(...values.values(), require, record, record.exports)
    if (candidate) this.#candidate = answer
    this.currentFile = requiring
    return record.exports
  }

  #require(from: string, path: string): unknown {
    const file = isRelative(path) ? resolveRelative(this.#graph.modules.keys(), from, path) : undefined
    if (file !== undefined) return this.#run(file)
    return this.#scope.modules.get(path) ?? this.#scope.missingModule(path)
  }
}

/** Named after its file, so that the developer tools show it as one. */
function bodyOf({ file, code }: CompiledModule, candidate: string | undefined): string {
  const answer = candidate ? `\nreturn typeof ${candidate} === 'undefined' ? undefined : ${candidate};` : ''
  return `${code}${answer}\n//# sourceURL=orvek-kind/${file.replaceAll(/[\s?#]/g, '_')}`
}
