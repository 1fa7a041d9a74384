import { useIsClient } from '@quendal/kit/lazy'
import { useEffect, useState } from 'react'
import type { IconComponent, IconProps } from '../icon-component'
import { normalizeIconName } from './icon-name'
import { DEFAULT_FALLBACK, type IconSources } from './icon-sources'
import { svgIconSource } from './svg-icons'

export interface IconResolverProps extends IconProps {
  iconName?: string | null
  fallbackIcon?: string
}

/** The icon of a name, loaded when it is not at hand. While a new name loads, the icon of the old one stays. */
function useIcon(sources: IconSources, name: string, hydrated: boolean, onFailure?: LoadFailure) {
  const found = sources.atHand(name, hydrated)
  // Begins with what was found, so that an icon at hand is drawn once, not twice.
  const [loaded, setLoaded] = useState<IconComponent | undefined>(() => found)

  useEffect(() => {
    const atHand = sources.atHand(name)
    if (atHand || !name) return setLoaded(() => atHand)

    let wanted = true
    const take = (icon: IconComponent | null) => wanted && setLoaded(() => icon ?? undefined)
    sources.load(name).then(take, (error: unknown) => {
      onFailure?.(name, error)
      take(null)
    })
    return () => {
      wanted = false
    }
  }, [sources, name, onFailure])

  return name ? (found ?? loaded) : undefined
}

type LoadFailure = (name: string, error: unknown) => void

const warnOfFailure: LoadFailure = (name, error) => console.warn(`Failed to load icon: ${name}`, error)

export function createNamedIcon(sources: IconSources) {
  return function IconResolver({
    iconName,
    fallbackIcon = DEFAULT_FALLBACK,
    className = 'h-4 w-4',
    size,
    style,
  }: IconResolverProps) {
    const name = normalizeIconName(iconName)
    const image = svgIconSource(name)
    const hydrated = useIsClient()
    const Icon =
      useIcon(sources, image ? '' : name, hydrated, warnOfFailure) ?? sources.fallback(fallbackIcon, hydrated)

    if (image) {
      return (
        <img
          src={image}
          alt=""
          className={`shrink-0 object-contain ${className}`}
          width={size}
          height={size}
          style={style}
        />
      )
    }
    // An absent prop must stay absent: an icon may spread its props over its own defaults.
    return <Icon className={className} {...(size !== undefined && { size })} {...(style && { style })} />
  }
}

/** A component that is the fallback until the icon of this name has loaded. */
export function createLazyIcon(sources: IconSources, name: string, fallbackName: string): IconComponent {
  return function LazyIcon(props) {
    const Icon = useIcon(sources, name, true) ?? sources.fallback(fallbackName)
    return <Icon {...props} />
  }
}
