import { escapeHtml } from '@quendal/kit/escape-html'
import { element } from './elements'
import type { SkinClasses } from './skins'

export function renderCodeBlock({ skin }: SkinClasses, body: string, language = ''): string {
  const code = escapeHtml(body.replace(/\r?\n$/, ''))
  const name = language.trim()
  if (skin === 'document') {
    const attributes = { 'data-language': name || undefined }
    return element('pre', 'orvek-code-block', element('code', 'orvek-code', code), attributes)
  }
  const label = name === '' ? '' : element('span', 'code-lang', escapeHtml(name))
  return element('div', 'code-block-wrapper', label + element('pre', 'code-block', element('code', '', code)))
}
