import { isChunkLoadFailure } from '@quendal/kit/chunk-loading'
import { caselessCollator } from '@quendal/kit/format'
import { createElement, type ReactElement } from 'react'
import type { IconComponent, IconProps } from '../icon-component'
import { AGENT_ICON_NAMES, AgentsGlyph, CUSTOM_MARK_NAMES, isCustomMarkName } from '../marks'
import { iconLook } from './icon-look'
import { normalizeIconName } from './icon-name'
import { DEFAULT_FALLBACK, type IconResolverOptions, IconSources } from './icon-sources'
import { createLazyIcon, createNamedIcon } from './named-icon'
import { isSvgIconName, svgIconNames } from './svg-icons'

type IconName = string | null | undefined

export interface DynamicIconProps {
  name?: IconName
  /** A name of the palette, or a literal colour. */
  color?: string | null
  /** In quarters of a rem. */
  size?: number
  className?: string
  fallbackIcon?: string
}

/** Turns the icon names of records and generated content into drawings. All resolvers of a page share their loads. */
export function createIconResolver(options: IconResolverOptions) {
  for (const name of AGENT_ICON_NAMES) options.staticMap[name] = AgentsGlyph
  const sources = new IconSources(options)
  const lazyIcons = new Map<string, IconComponent>()
  const IconResolver = createNamedIcon(sources)

  function DynamicIcon({ name, color, size = 4, className, fallbackIcon }: DynamicIconProps) {
    return <IconResolver iconName={name} fallbackIcon={fallbackIcon} {...iconLook(size, color, className)} />
  }

  function getIconComponent(iconName: IconName, fallbackName = DEFAULT_FALLBACK): IconComponent {
    const name = normalizeIconName(iconName)
    if (!name) return sources.fallback(fallbackName)
    const key = `${name}\0${fallbackName}`
    // A lazy component that was returned once is always returned, or a redraw after its load would mount the icon anew.
    const known = lazyIcons.get(key) ?? sources.atHand(name)
    if (known) return known
    const lazyIcon = createLazyIcon(sources, name, fallbackName)
    lazyIcons.set(key, lazyIcon)
    return lazyIcon
  }

  function renderIcon(name: IconName, props?: IconProps, fallbackName?: string): ReactElement {
    return createElement(getIconComponent(name, fallbackName), props)
  }

  function getIconWithColorAndSize(name: IconName, color: string | null = 'gray', size = 4): ReactElement {
    return renderIcon(name, iconLook(size, color || 'gray'))
  }

  function getCuratedIconIdsForPicker(): string[] {
    const names = new Set([...Object.keys(options.staticMap), ...CUSTOM_MARK_NAMES, ...svgIconNames()])
    return [...names].sort(caselessCollator.compare)
  }

  function isIconRegisteredSync(iconName: IconName): boolean {
    const name = normalizeIconName(iconName)
    return isCustomMarkName(name) || sources.atHand(name) !== undefined
  }

  async function isRegisteredOrSetIconName(iconName: IconName): Promise<boolean> {
    const name = normalizeIconName(iconName)
    if (!name.trim()) return false
    if (isSvgIconName(name) || isIconRegisteredSync(name)) return true
    try {
      return await options.hasSetIcon(name)
    } catch (error) {
      // Without the set nobody knows, and "no such icon" would make a caller drop a good name.
      if (isChunkLoadFailure(error)) throw error
      return false
    }
  }

  /** Those that are at hand are drawn at once, instead of after a fallback. It never fails. */
  async function loadIcons(iconNames: readonly string[]): Promise<void> {
    const names = new Set(iconNames.map(normalizeIconName))
    const missing = [...names].filter((name) => name && !isSvgIconName(name) && !sources.atHand(name))
    await Promise.allSettled(missing.map((name) => sources.load(name)))
  }

  return {
    loadIcons,
    IconResolver,
    DynamicIcon,
    getIconComponent,
    renderIcon,
    getCuratedIconIdsForPicker,
    isIconRegisteredSync,
    isRegisteredOrSetIconName,
    getIconWithColorAndSize,
  }
}
