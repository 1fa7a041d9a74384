import { escapeHtml } from '@quendal/kit/escape-html'

type Attributes = Readonly<Record<string, string | number | undefined>>

/** An opening tag. An empty class, and attributes without a value, are left out. */
export function openingTag(name: string, className = '', attributes: Attributes = {}): string {
  const given = Object.entries({ class: className || undefined, ...attributes })
    .filter(([, value]) => value !== undefined)
    .map(([attribute, value]) => ` ${attribute}="${escapeHtml(String(value))}"`)
  return `<${name}${given.join('')}>`
}

/** The content is HTML already. */
export const element = (name: string, className: string, content: string, attributes?: Attributes): string =>
  `${openingTag(name, className, attributes)}${content}</${name}>`
