import {
  BracesGlyph,
  CodeGlyph,
  CoffeeGlyph,
  FileCodeGlyph,
  FileTextGlyph,
  GitCompareArrowsGlyph,
  GlobeGlyph,
  HashGlyph,
  TerminalGlyph,
} from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentType } from 'react'
import { GlyphSlot } from './glyph-slot'
import { TwoToneSnakeGlyph } from './two-tone-snake-glyph'

type LanguageGlyph = ComponentType<{ size?: number; className?: string }>

interface LanguageInfo {
  readonly name: string
  readonly Glyph: LanguageGlyph
  readonly tint: string
  /** Draws the glyph at its own size, wherever it stands. */
  readonly isDrawn?: true
}

/** A brand mark, which comes with the glyph table. */
const mark =
  (name: string): LanguageGlyph =>
  (props) => <GlyphSlot name={name} {...props} />

const info = (name: string, Glyph: LanguageGlyph, tint: string): LanguageInfo => ({ name, Glyph, tint })

const CODE = info('Code', CodeGlyph, 'text-info-ink')
const JAVASCRIPT = info('JavaScript', mark('JavaScript'), 'text-warning-ink')
const TYPESCRIPT = info('TypeScript', mark('TypeScript'), 'text-info-ink')

const LANGUAGE_INFO: Readonly<Record<string, LanguageInfo>> = {
  code: CODE,
  diff: info('Diff', GitCompareArrowsGlyph, 'text-muted-foreground'),
  javascript: JAVASCRIPT,
  jsx: JAVASCRIPT,
  typescript: TYPESCRIPT,
  tsx: TYPESCRIPT,
  python: { ...info('Python', TwoToneSnakeGlyph, ''), isDrawn: true },
  java: info('Java', CoffeeGlyph, 'text-warning-ink'),
  csharp: info('C#', HashGlyph, 'text-success-ink'),
  cpp: info('C++', CodeGlyph, 'text-info-ink'),
  sql: info('SQL', mark('SQL'), 'text-info-ink'),
  html: info('HTML', GlobeGlyph, 'text-warning-ink'),
  css: info('CSS', FileCodeGlyph, 'text-info-ink'),
  php: info('PHP', TerminalGlyph, 'text-info-ink'),
  bash: info('Bash', TerminalGlyph, 'text-success-ink'),
  shell: info('Shell', TerminalGlyph, 'text-success-ink'),
  powershell: info('PowerShell', TerminalGlyph, 'text-info-ink'),
  ruby: info('Ruby', mark('Ruby'), 'text-destructive-ink'),
  go: info('Go', mark('Go'), 'text-info-ink'),
  rust: info('Rust', mark('Rust'), 'text-warning-ink'),
  r: info('R', mark('R'), 'text-info-ink'),
  swift: info('Swift', mark('Swift'), 'text-warning-ink'),
  kotlin: info('Kotlin', mark('Kotlin'), 'text-primary-ink'),
  graphql: info('GraphQL', mark('GraphQL'), 'text-destructive-ink'),
  docker: info('Dockerfile', mark('Docker'), 'text-info-ink'),
  json: info('JSON', BracesGlyph, 'text-success-ink'),
  yaml: info('YAML', FileTextGlyph, 'text-destructive-ink'),
  text: info('Text', FileTextGlyph, 'text-muted-foreground'),
  markdown: info('Markdown', FileTextGlyph, 'text-muted-foreground'),
  xml: info('XML', FileCodeGlyph, 'text-warning-ink'),
}

const LANGUAGE_ALIASES: Readonly<Record<string, string>> = {
  ts: 'typescript',
  mts: 'typescript',
  cts: 'typescript',
  js: 'javascript',
  mjs: 'javascript',
  cjs: 'javascript',
  py: 'python',
  python3: 'python',
  rb: 'ruby',
  golang: 'go',
  rs: 'rust',
  cs: 'csharp',
  'c#': 'csharp',
  'c++': 'cpp',
  sh: 'bash',
  zsh: 'bash',
  console: 'shell',
  terminal: 'shell',
  ps1: 'powershell',
  pwsh: 'powershell',
  yml: 'yaml',
  txt: 'text',
  plain: 'text',
  plaintext: 'text',
  md: 'markdown',
  dockerfile: 'docker',
  kt: 'kotlin',
  gql: 'graphql',
  patch: 'diff',
  udiff: 'diff',
  htm: 'html',
}

/** How a fence's language is shown. One that isn't known keeps its own name. */
export function languageInfo(language: string): LanguageInfo {
  const written = language.trim()
  const name = written.toLowerCase()
  const known = ownValue(LANGUAGE_INFO, ownValue(LANGUAGE_ALIASES, name) ?? name)
  return known ?? (written ? { ...CODE, name: written } : CODE)
}
