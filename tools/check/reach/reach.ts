import { ALL, lazyImportsIn, type Named, namesIn, type SourceModule } from './source-module'

export interface Sources {
  /** The module of a file; nothing where there is no such file. */
  moduleOf(file: string): SourceModule | undefined
  /** The file behind an import; nothing for a library. */
  fileOf(from: string, specifier: string): string | undefined
}

const placeOf = (file: string, name: string) => `${file} ${name}`

/** What some entry of the application reaches: from import to import, and within a file from declaration to declaration. */
export class Reach {
  readonly #sources: Sources
  readonly #exports = new Set<string>()
  readonly #declarations = new Set<string>()
  readonly #loaded = new Set<string>()
  /** Ways that are still to be followed. A queue, since they are longer than the stack is deep. */
  readonly #ahead: (() => void)[] = []

  constructor(sources: Sources) {
    this.#sources = sources
  }

  /** Follows all that a file does and exports. */
  addEntry(file: string): void {
    this.#takeExport(file, ALL)
    for (const name of this.#sources.moduleOf(file)?.declared.keys() ?? []) this.#takeDeclaration(file, name)
    this.#follow()
  }

  /** Follows what a file does when it loads. */
  addFile(file: string): void {
    const module = this.#sources.moduleOf(file)
    if (module) this.#load(file, module)
    this.#follow()
  }

  addExport(file: string, name: string): void {
    this.#takeExport(file, name)
    this.#follow()
  }

  hasExport = (file: string, name: string): boolean => this.#exports.has(placeOf(file, name))
  hasDeclaration = (file: string, name: string): boolean => this.#declarations.has(placeOf(file, name))

  #follow(): void {
    for (let next = this.#ahead.pop(); next; next = this.#ahead.pop()) next()
  }

  #take(from: string, { from: specifier, name }: Named): void {
    const file = this.#sources.fileOf(from, specifier)
    if (file) this.#takeExport(file, name)
  }

  #takeExport(file: string, name: string): void {
    const module = this.#sources.moduleOf(file)
    if (!module || this.hasExport(file, name)) return
    this.#exports.add(placeOf(file, name))
    this.#ahead.push(() => {
      this.#load(file, module)
      const handedOn = module.exports.get(name)
      if (typeof handedOn === 'string') this.#takeDeclaration(file, handedOn)
      else if (handedOn) this.#take(file, handedOn)
      else for (const from of module.handedOn) this.#take(file, { from, name })
      if (name === ALL) for (const each of module.exports.keys()) this.#takeExport(file, each)
    })
  }

  #takeDeclaration(file: string, name: string): void {
    const text = this.#sources.moduleOf(file)?.declared.get(name)
    if (text === undefined || this.hasDeclaration(file, name)) return
    this.#declarations.add(placeOf(file, name))
    this.#ahead.push(() => this.#read(file, text))
  }

  #load(file: string, module: SourceModule): void {
    if (this.#loaded.has(file)) return
    this.#loaded.add(file)
    this.#read(file, module.running)
    for (const specifier of module.loads) {
      const other = this.#sources.fileOf(file, specifier)
      const loaded = other && this.#sources.moduleOf(other)
      if (loaded) this.#ahead.push(() => this.#load(other, loaded))
    }
  }

  #read(file: string, text: string): void {
    const imports = this.#sources.moduleOf(file)?.imports
    for (const name of namesIn(text)) {
      const imported = imports?.get(name)
      if (imported) this.#take(file, imported)
      else this.#takeDeclaration(file, name)
    }
    for (const one of lazyImportsIn(text)) this.#take(file, one)
  }
}
