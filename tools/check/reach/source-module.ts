import { type ESTree, parseSync } from 'vite'

/** Stands for all exports of a file. */
export const ALL = '*'

/** An export of the file behind a specifier. */
export interface Named {
  readonly from: string
  readonly name: string
}

/** A file as far as it matters who reaches what. */
export interface SourceModule {
  /** The texts of its declarations, by name. */
  readonly declared: ReadonlyMap<string, string>
  /** The text of all else, which runs when the file loads. */
  readonly running: string
  /** The files that load with it. */
  readonly loads: readonly string[]
  readonly imports: ReadonlyMap<string, Named>
  /** Under each exported name the file's own name for it, or what it hands on. */
  readonly exports: ReadonlyMap<string, string | Named>
  /** The files that it hands on as a whole. */
  readonly handedOn: readonly string[]
}

const WORD = /[A-Za-z_$][\w$]*/g

/** All words of a text that may name something, so no members (`.name`). A spread (`...name`) does. */
const NAMES = new RegExp(String.raw`(?<![\w$]|(?<!\.\.)\.)${WORD.source}`, 'g')

export const namesIn = (text: string): ReadonlySet<string> => new Set(text.match(NAMES))

const LAZY_IMPORT =
  /(?:\{([^{}]*)\} = await )?\bimport\(\s*'([^']+)'\s*\)(?:\)?\.(?!then\b|catch\b)(\w+))?|new URL\('([^']+)', import\.meta\.url\)/g

/** What a text takes by `import('…')`: single exports where it names them at once, else all. */
export const lazyImportsIn = (text: string): Named[] =>
  [...text.matchAll(LAZY_IMPORT)].flatMap(([, taken, from, member, address]) =>
    (taken?.match(WORD) ?? [member ?? ALL]).map((name) => ({ from: from ?? address ?? '', name })),
  )

/** What a top-level statement declares; nothing where it only runs. */
function declarationsOf(statement: ESTree.Statement | ESTree.ModuleDeclaration, text: string): [string, ESTree.Span][] {
  const isExport = statement.type === 'ExportNamedDeclaration' || statement.type === 'ExportDefaultDeclaration'
  const declared = isExport ? statement.declaration : statement
  if (declared?.type === 'VariableDeclaration') {
    return declared.declarations.flatMap((one) => {
      const names = one.id.type === 'Identifier' ? [one.id.name] : text.slice(one.id.start, one.id.end).match(WORD)
      return (names ?? []).map((name): [string, ESTree.Span] => [name, one])
    })
  }
  if (declared && 'id' in declared && declared.id?.type === 'Identifier' && declared.type !== 'TSModuleDeclaration') {
    return [[declared.id.name, declared]]
  }
  return statement.type === 'ExportDefaultDeclaration' ? [['default', statement]] : []
}

export function readModule(path: string, text: string): SourceModule {
  const { program, module } = parseSync(path, text)
  const declared = new Map<string, string>()
  let running = ''
  for (const statement of program.body) {
    if (statement.type === 'ImportDeclaration' || statement.type === 'ExportAllDeclaration') continue
    const found = declarationsOf(statement, text)
    for (const [name, { start, end }] of found) {
      declared.set(name, `${declared.get(name) ?? ''}\n${text.slice(start, end)}`)
    }
    if (found.length === 0 && statement.type !== 'ExportNamedDeclaration') {
      running += `\n${text.slice(statement.start, statement.end)}`
    }
  }

  const nameOf = ({ kind, name }: { kind: string; name: string | null }) =>
    name ?? (kind === 'Default' ? 'default' : ALL)
  const exported = module.staticExports.flatMap(({ entries }) => entries)
  return {
    declared,
    running,
    loads: [
      ...module.staticImports.filter(({ entries }) => entries.length === 0 || entries.some(({ isType }) => !isType)),
      ...exported.filter(({ isType }) => !isType),
    ].flatMap(({ moduleRequest }) => moduleRequest?.value ?? []),
    imports: new Map(
      module.staticImports.flatMap(({ moduleRequest, entries }) =>
        entries.map(({ localName, importName }) => [
          localName.value,
          { from: moduleRequest.value, name: nameOf(importName) },
        ]),
      ),
    ),
    exports: new Map(
      exported
        .filter(({ exportName }) => exportName.kind !== 'None')
        .map(({ exportName, localName, importName, moduleRequest }) => [
          nameOf(exportName),
          moduleRequest ? { from: moduleRequest.value, name: nameOf(importName) } : (localName.name ?? 'default'),
        ]),
    ),
    handedOn: exported.flatMap(({ exportName, moduleRequest }) =>
      exportName.kind === 'None' && moduleRequest ? moduleRequest.value : [],
    ),
  }
}
