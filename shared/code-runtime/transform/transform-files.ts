import type { PluginObject } from '@babel/core'
import { availablePlugins, transform } from '@babel/standalone'
import { messageOf } from '@quendal/kit/message-of'
import type {
  CodeError,
  CompiledModule,
  ImportBinding,
  MediaRewrite,
  StoredFiles,
  TransformAnswer,
  TransformOptions,
} from './code-graph'
import { collectImports, collectTopLevel, type TopLevelNames } from './collect-names'
import { mediaKit } from './media-kit'
import { missingEntry } from './missing-entry'
import { readCompiled } from './read-compiled'

// This module brings the compiler along, which is large. It is loaded into the worker, and into a page only where no
// worker can serve. Of `@babel/core` there are only the types: what runs is the build for browsers.

type SourceKind = 'markup' | 'typed' | 'json' | 'text'

/** Under which name the compiler reads the file, since it takes the language from the suffix. */
function sourceOf(file: string): { kind: SourceKind; name: string } {
  const suffix = /\.([a-z]+)$/i.exec(file)?.[1]?.toLowerCase()
  switch (suffix) {
    case undefined:
      return { kind: 'markup', name: `${file}.tsx` }
    case 'ts':
    case 'mts':
    case 'cts':
      return { kind: 'typed', name: file }
    case 'tsx':
    case 'jsx':
      return { kind: 'markup', name: file }
    case 'js':
    case 'mjs':
    case 'cjs':
      return { kind: 'markup', name: file.replace(/\.[^.]+$/, '.jsx') }
    default:
      return { kind: suffix === 'json' ? 'json' : 'text', name: file }
  }
}

const MARKUP: [string, object] = ['react', { runtime: 'classic' }]
/** Much code imports types like values. Kept, each of them would be looked for in vain. */
const TYPES: [string, object] = ['typescript', { onlyRemoveTypeImports: false }]

/** Strict code may not be given `eval`, which the page replaces. */
const dropDirectives = (): PluginObject => ({
  name: 'code-runtime-drop-directives',
  visitor: {
    Program({ node }) {
      node.directives = []
    },
  },
})

/** Exports a value. It needs nothing and declares nothing. */
const valueModule = (file: string, value: string): CompiledModule => ({
  file,
  code: `module.exports = ${value};`,
  declaredTopLevel: [],
  componentCandidates: [],
  importBindings: [],
  requiredPaths: [],
  freeNames: new Map(),
})

/** Compiles one file; throws when it can't be compiled. */
export function transformModule(file: string, text: string, options: TransformOptions = {}): CompiledModule {
  const { kind, name } = sourceOf(file)
  if (kind === 'json') {
    JSON.parse(text)
    return valueModule(file, text)
  }
  if (kind === 'text') return valueModule(file, JSON.stringify(text))

  const importBindings: ImportBinding[] = []
  const names: TopLevelNames = { declaredTopLevel: [], jsxBoundLocally: [] }
  const mediaRewrites: MediaRewrite[] = []
  const compiled = transform(text, {
    filename: name,
    sourceType: 'module',
    configFile: false,
    babelrc: false,
    // Where markup may stand, the compiler reads `<Type>value` as a tag.
    presets: kind === 'markup' ? [MARKUP, TYPES] : [TYPES],
    plugins: [
      dropDirectives,
      ...(options.mediaKit ? [mediaKit(file, mediaRewrites)] : []),
      collectImports(importBindings),
      collectTopLevel(names),
      [availablePlugins['transform-modules-commonjs'], { strictMode: false }],
    ],
  })
  const code = compiled?.code ?? ''
  return {
    file,
    code,
    ...names,
    componentCandidates: names.declaredTopLevel.filter((declared) => /^\p{Lu}/u.test(declared)),
    importBindings,
    ...readCompiled(file, code),
    ...(options.mediaKit && { mediaRewrites }),
  }
}

/** The compiler begins its messages with a path of its own. */
const compileMessage = (failure: unknown) => messageOf(failure).replace(/^\/.*?: /, '')

/** Compiles the files of a component. It never throws. */
export function transformFiles(files: StoredFiles, entry: string, options: TransformOptions = {}): TransformAnswer {
  const missing = missingEntry(files, entry)
  if (missing) return missing
  const modules = new Map<string, CompiledModule>()
  const paths = Object.keys(files)
  for (const file of paths) {
    try {
      modules.set(file, transformModule(file, files[file] ?? '', options))
    } catch (failure) {
      const message = compileMessage(failure)
      const error: CodeError = {
        code: 'compile_error',
        message: paths.length > 1 ? `${file}: ${message}` : message,
        retryable: false,
        diagnostic: file,
      }
      return { ok: false, error }
    }
  }
  return { ok: true, graph: { entry, modules } }
}
