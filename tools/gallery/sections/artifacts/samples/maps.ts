/*
 * Two `map` samples and a `visual_map`, whose value comes from the samples the gallery shares.
 */
import { MAPS } from '../../../samples/maps'
import type { ArtifactSample } from '../sample'

/**
 * The third marker has only coordinates, with neither label nor description.
 */
const HARBOURS = {
  title: 'Harbours of the north',
  markers: [
    { lat: 60.397, lng: 5.322, label: 'Bergen', description: 'The office is open until six.' },
    { lat: 57.708, lng: 11.967, label: 'Gothenburg' },
    { lat: 59.913, lng: 10.739 },
  ],
}

/**
 * The second map is the opposite case: its marker has a label but no coordinates to place it by.
 */
const samples: readonly ArtifactSample[] = [
  { title: 'Map', type: 'map', content: JSON.stringify(HARBOURS, null, 2) },
  { title: 'Map without a place', type: 'map', content: '{"title": "Harbours", "markers": [{"label": "Bergen"}]}' },
  {
    title: 'Visual map',
    type: 'visual_map',
    content: JSON.stringify(MAPS.workflow, null, 2),
    canvasType: 'visual_map',
  },
]

export default samples
