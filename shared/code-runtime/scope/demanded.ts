import { SCOPE_ENTRIES } from './entries'

const PROVIDED_NAMES = SCOPE_ENTRIES.flatMap(({ provides = [] }) => provides).join('|')

/** As a tag, written or compiled; or called, or asked for a member. */
const USED_NAME = new RegExp(
  `(?:<\\s*|createElement\\)?\\(\\s*)(${PROVIDED_NAMES})\\b|(?<![\\w$.])(${PROVIDED_NAMES})\\s*[(.]`,
  'g',
)

const IMPORTED_PATH = /\b(?:from|import)\s*(['"])([^'"\n]+)\1/g
const DECLARED_NAME = /\b(?:function|class|const|let|var)\s+([\w$]+)/g

const found = (source: string, pattern: RegExp, group: number) =>
  Array.from(source.matchAll(pattern), (match) => match[group] ?? '')

/** The modules that a source needs, in the order of the registry: what it imports, and what it uses without. */
export function demandedScopeEntries(
  source: string,
  importPaths: readonly string[] = found(source, IMPORTED_PATH, 2),
  declaredNames: readonly string[] = found(source, DECLARED_NAME, 1),
): string[] {
  const used = new Set(Array.from(source.matchAll(USED_NAME), ([, tag, called]) => tag ?? called ?? ''))
  for (const name of declaredNames) used.delete(name)
  return SCOPE_ENTRIES.filter(
    ({ path, alwaysDemanded, core, provides = [] }) =>
      alwaysDemanded || importPaths.includes(path) || (!core && provides.some((name) => used.has(name))),
  ).map(({ path }) => path)
}
