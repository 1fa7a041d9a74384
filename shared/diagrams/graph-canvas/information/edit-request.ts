/** Asks a note or frame of a canvas to be written in. The event is sent to the canvas's element. */
export const INFO_EDIT_EVENT = 'quendal.graph-canvas.info-edit'

export interface InfoEditRequest {
  /** The box's id. */
  readonly id: string
}

export const requestInfoEdit = (canvas: Element, id: string): boolean =>
  canvas.dispatchEvent(new CustomEvent<InfoEditRequest>(INFO_EDIT_EVENT, { detail: { id } }))
