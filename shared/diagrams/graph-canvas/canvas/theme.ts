import type { CSSProperties } from 'react'

/** The library draws with these values, in either theme. */
export const CANVAS_THEME = {
  '--xy-background-color': 'transparent',
  '--xy-controls-button-background-color': 'hsl(var(--card))',
  '--xy-controls-button-background-color-hover': 'hsl(var(--muted))',
  '--xy-controls-button-color': 'hsl(var(--foreground))',
  '--xy-controls-button-color-hover': 'hsl(var(--foreground))',
  '--xy-controls-button-border-color': 'hsl(var(--border))',
  '--xy-controls-box-shadow': '0 1px 3px hsl(var(--foreground) / 0.12)',
  '--xy-minimap-background-color': 'hsl(var(--card))',
  '--xy-minimap-mask-background-color': 'hsl(var(--foreground) / 0.08)',
  '--xy-minimap-mask-stroke-color': 'hsl(var(--border))',
  '--xy-minimap-node-background-color': 'hsl(var(--muted-foreground))',
  '--xy-edge-label-background-color': 'hsl(var(--card))',
  '--xy-edge-label-color': 'hsl(var(--foreground))',
  '--xy-edge-stroke': 'hsl(var(--muted-foreground))',
  '--xy-edge-stroke-selected': 'hsl(var(--primary))',
  '--xy-node-background-color': 'hsl(var(--card))',
  '--xy-node-color': 'hsl(var(--foreground))',
  '--xy-node-border': '1px solid hsl(var(--border))',
  '--xy-handle-background-color': 'hsl(var(--primary))',
  '--xy-handle-border-color': 'hsl(var(--background))',
  '--xy-attribution-background-color': 'transparent',
  '--xy-selection-background-color': 'hsl(var(--primary) / 0.08)',
  '--xy-selection-border': '1px dotted hsl(var(--primary))',
  '--xy-resize-background-color': 'hsl(var(--primary))',
} as CSSProperties
