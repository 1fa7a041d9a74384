/*
 * Draws the JSON viewer from a chunk that is loaded on demand, with a skeleton in its place until
 * the chunk arrives. The module keeps both the running load and the loaded component, so viewers
 * share one request, and a viewer mounted later starts with the component at once. A rejected load
 * leads to the plain text view, and so does an error thrown while drawing, which the boundary
 * catches.
 */
import { loadChunk } from '@quendal/kit/chunk-loading'
import { Component, type ComponentType, type ReactNode, useEffect, useState } from 'react'
import { JsonPlainView } from './plain-view'
import type { OrvekJsonProps } from './props'
import { JsonSkeleton } from './skeleton'

type Shell = ComponentType<OrvekJsonProps>

let loadedShell: Shell | undefined
let loading: Promise<Shell> | undefined

/** One load for all viewers of a page. A failed one is forgotten, so that the next viewer tries again. */
function loadShell(): Promise<Shell> {
  loading ??= loadChunk(() => import('./shell')).then(
    ({ OrvekJsonShell }) => {
      loadedShell = OrvekJsonShell
      return OrvekJsonShell
    },
    (error: unknown) => {
      loading = undefined
      throw error
    },
  )
  return loading
}

/** The one component that shows JSON. */
export function OrvekJson(props: OrvekJsonProps) {
  return (
    <JsonFallbackBoundary fallback={<JsonPlainView {...props} />}>
      <LoadedShell {...props} />
    </JsonFallbackBoundary>
  )
}

function LoadedShell(props: OrvekJsonProps) {
  // The component stands inside an object, because useState and its setter would call a bare
  // function.
  const [state, setState] = useState<{ Shell?: Shell; failed?: boolean }>({ Shell: loadedShell })
  useEffect(() => {
    // Without the check of failed, this effect would start a new load after each failure, as it
    // runs whenever the state changes.
    if (state.Shell || state.failed) return
    let isGone = false
    const show = (next: typeof state) => isGone || setState(next)
    loadShell().then(
      (Shell) => show({ Shell }),
      () => show({ failed: true }),
    )
    return () => {
      isGone = true
    }
  }, [state])
  if (state.Shell) return <state.Shell {...props} />
  return state.failed ? <JsonPlainView {...props} /> : <JsonSkeleton {...props} />
}

class JsonFallbackBoundary extends Component<{ fallback: ReactNode; children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError = () => ({ hasFailed: true })

  override componentDidCatch(error: unknown): void {
    console.error('[json-viewer] the viewer could not be drawn, so the value shows as plain text', error)
  }

  override render(): ReactNode {
    return this.state.hasFailed ? this.props.fallback : this.props.children
  }
}
