import { readFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { setFlagsFromString } from 'node:v8'
import { PGlite, type PGliteOptions } from '@electric-sql/pglite'

// Node 24 may crash while it frees compiled code that quicker code has replaced. A database has less than a megabyte of it.
setFlagsFromString('--no-wasm-code-gc')

const compiled = async (name: string) =>
  WebAssembly.compile(await readFile(fileURLToPath(import.meta.resolve(`@electric-sql/pglite/${name}.wasm`))))

let modules: Promise<Pick<PGliteOptions, 'pgliteWasmModule' | 'initdbWasmModule'>> | undefined

/** Compiled once, and kept until the process ends. Node 24 may crash while it frees a module that was just in use. */
async function compiledOnce() {
  const [pgliteWasmModule, initdbWasmModule] = await Promise.all([compiled('pglite'), compiled('initdb')])
  return { pgliteWasmModule, initdbWasmModule }
}

/** In memory, unless the options name a folder. */
export async function startEngine(options: PGliteOptions): Promise<PGlite> {
  modules ??= compiledOnce()
  return PGlite.create({ ...(await modules), ...options })
}
