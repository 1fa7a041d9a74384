import { svgRegistry } from '../icon-caches'

const PREFIX = 'svg:'

const keyOf = (name: string) => name.replace(/^(svg:)?\/*/, '')

/** Makes each image the icon named `svg:<key>`. */
export function registerSvgIcons(sources: Readonly<Record<string, string>>): void {
  for (const [name, source] of Object.entries(sources)) {
    const key = keyOf(name)
    if (key && source) svgRegistry()[key] = source
  }
}

export function svgIconSource(name: string | null | undefined): string | null {
  return name?.startsWith(PREFIX) ? (svgRegistry()[keyOf(name)] ?? null) : null
}

export const isSvgIconName = (name: string | null | undefined): boolean => svgIconSource(name) !== null

export const svgIconNames = (): string[] => Object.keys(svgRegistry()).map((key) => PREFIX + key)
