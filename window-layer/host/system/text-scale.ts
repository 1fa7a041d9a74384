import Gdk from 'gi://Gdk?version=3.0'

const USUAL_DPI = 96

/** The desktop's "large text". The engine enlarges whole pages by it, not only their letters. */
export function textScale(): number {
  const dpi = Gdk.Screen.get_default()?.get_resolution() ?? -1
  return dpi > 0 ? dpi / USUAL_DPI : 1
}
