/*
 * Describes how the safety plan is drawn: the names of its data sources, the MapLibre layers that
 * read them, and the layers to leave out of printed pictures. The layers take colours, widths and
 * sizes from the properties of each feature, with a fixed value where one is missing, so the code
 * that fills a source and the layers here must agree on property names. Layer ids are repeated by
 * hand in `HIDDEN_IN_PICTURES`, so a renamed layer has to be renamed there too.
 */
import type { ExpressionSpecification, LayerSpecification } from 'maplibre-gl'
import type { PlacedLayer } from '@/components/map/layers'
import { TAPE_VARIANTS } from '@/model/safety/vocabularies'

/** Data of the map, by what it shows. */
export const GEO_SAFETY_SOURCES = {
  icon: 'geoSafetyIconSource',
  polygon: 'geoSafetyPolygonSource',
  tapeline: 'geoSafetyTapeLineSource',
  label: 'geoSafetyLabelSource',
  selection: 'geoSafetySelectionSource',
  previewLine: 'geoSafetyPreviewLineSource',
  previewPolygon: 'geoSafetyPreviewPolygonSource',
} as const

/**
 * The frame behind a selected icon is drawn only once an image is registered with the map under
 * this name.
 */
export const SELECTION_FRAME_IMAGE = 'geoSafetySelectionFrame'

/**
 * Reads a feature's property, or the other value where it is missing or null. Zero counts as a
 * value: an `underOpacity` of 0 stays 0.
 */
const get = (property: string, otherwise: string | number): ExpressionSpecification => [
  'coalesce',
  ['get', property],
  otherwise,
]

/**
 * Items of different types share the selection source, so each selection layer picks its own by
 * `itemType`. A feature without that property is shown by none of them.
 */
const isOfType = (type: string): ExpressionSpecification => ['==', ['get', 'itemType'], type]

/** Each kind of tape and fence has its own rhythm. */
const tapeDashExpression = [
  'match',
  ['get', 'variant'],
  ...TAPE_VARIANTS.flatMap(({ id, dash }) => [id, ['literal', dash]]),
  ['literal', TAPE_VARIANTS[0]!.dash],
] as unknown as ExpressionSpecification

/**
 * Texts are drawn even where they collide, and do not push other symbols away. A layer that wants
 * another size sets it after spreading this, as the labels do with 13; before the spread it would
 * be overwritten by 12.
 */
const TEXT_LAYOUT = {
  'text-font': ['Open Sans Bold'],
  'text-size': 12,
  'text-allow-overlap': true,
  'text-ignore-placement': true,
}
/**
 * The selected label has colours of its own and lies below the plain labels. Where both draw the
 * same text, the dark letters cover the white ones, and the blue halo of 2.4 shows around the
 * white one of 1.6.
 */
const TEXT_PAINT = { 'text-color': '#111111', 'text-halo-color': '#ffffff', 'text-halo-width': 1.6 }

/**
 * A tape takes two layers of equal width: a solid line in the second colour, and above it the
 * dashed main colour, whose gaps let the second one through. Butt caps keep the dashes from
 * growing into those gaps. The mark of a selected tape is 12 wide beneath a tape of 7, so 2.5
 * pixels show on either side.
 */
const { icon, polygon, tapeline, label, selection, previewLine, previewPolygon } = GEO_SAFETY_SOURCES

/** From the lowest to the highest. */
const LAYERS: readonly LayerSpecification[] = [
  {
    id: 'geoSafetyPolygonFill',
    type: 'fill',
    source: polygon,
    paint: { 'fill-color': get('fillColor', '#00FF00'), 'fill-opacity': 0.35 },
  },
  {
    id: 'geoSafetyPolygonStroke',
    type: 'line',
    source: polygon,
    paint: { 'line-color': get('strokeColor', '#00AA00'), 'line-width': get('strokeWidth', 3) },
  },
  {
    id: 'geoSafetySelectionPolygon',
    type: 'line',
    source: selection,
    filter: isOfType('polygon'),
    paint: { 'line-color': '#00BFFF', 'line-width': 5, 'line-dasharray': [3, 2] },
  },
  {
    id: 'geoSafetySelectionTapeLine',
    type: 'line',
    source: selection,
    filter: isOfType('tapeline'),
    paint: { 'line-color': '#00BFFF', 'line-width': 12, 'line-opacity': 0.5 },
  },
  {
    id: 'geoSafetyTapeLineSecondary',
    type: 'line',
    source: tapeline,
    layout: { 'line-cap': 'butt' },
    paint: { 'line-color': get('secondaryColor', '#FFFFFF'), 'line-width': 7 },
  },
  {
    id: 'geoSafetyTapeLine',
    type: 'line',
    source: tapeline,
    layout: { 'line-cap': 'butt' },
    paint: { 'line-color': get('color', '#FF0000'), 'line-width': 7, 'line-dasharray': tapeDashExpression },
  },
  {
    id: 'geoSafetySelectionIcon',
    type: 'symbol',
    source: selection,
    filter: isOfType('icon'),
    layout: {
      'icon-image': SELECTION_FRAME_IMAGE,
      'icon-size': ['*', get('scale', 1), 0.6],
      'icon-allow-overlap': true,
      'icon-ignore-placement': true,
    },
  },
  {
    id: 'geoSafetyIcon',
    type: 'symbol',
    source: icon,
    layout: {
      'icon-image': ['get', 'iconImage'],
      'icon-size': ['*', get('scale', 1), 0.5],
      'icon-rotate': get('rotation', 0),
      'icon-rotation-alignment': 'viewport',
      'icon-allow-overlap': true,
      'icon-ignore-placement': true,
    },
  },
  {
    id: 'geoSafetyPolygonLabel',
    type: 'symbol',
    source: polygon,
    layout: { ...TEXT_LAYOUT, 'text-field': ['get', 'label'] },
    paint: TEXT_PAINT,
  },
  {
    id: 'geoSafetySelectionLabel',
    type: 'symbol',
    source: selection,
    filter: isOfType('label'),
    layout: { ...TEXT_LAYOUT, 'text-field': ['get', 'text'], 'text-size': 13 },
    paint: { 'text-color': '#ffffff', 'text-halo-color': '#2C6FDB', 'text-halo-width': 2.4 },
  },
  {
    id: 'geoSafetyLabel',
    type: 'symbol',
    source: label,
    layout: { ...TEXT_LAYOUT, 'text-field': ['get', 'text'], 'text-size': 13 },
    paint: TEXT_PAINT,
  },
  {
    id: 'geoSafetyPreviewPolygonFill',
    type: 'fill',
    source: previewPolygon,
    paint: { 'fill-color': get('fillColor', '#00FF00'), 'fill-opacity': 0.2 },
  },
  {
    id: 'geoSafetyPreviewPolygonStroke',
    type: 'line',
    source: previewPolygon,
    paint: { 'line-color': get('strokeColor', '#00AA00'), 'line-width': 2, 'line-dasharray': [2, 1] },
  },
  {
    id: 'geoSafetyPreviewLineUnder',
    type: 'line',
    source: previewLine,
    layout: { 'line-cap': 'butt' },
    paint: {
      'line-color': get('underColor', '#FFFFFF'),
      'line-width': get('width', 3),
      'line-opacity': get('underOpacity', 0),
    },
  },
  {
    id: 'geoSafetyPreviewLine',
    type: 'line',
    source: previewLine,
    layout: { 'line-cap': 'butt' },
    paint: {
      'line-color': get('color', '#FF0000'),
      'line-width': get('width', 3),
      'line-dasharray': tapeDashExpression,
    },
  },
]
/**
 * The same array, not a copy, so the order of the layers holds here too.
 */
export const GEO_SAFETY_LAYERS: readonly PlacedLayer[] = LAYERS

/** Left out of a picture for print: marks of the screen, and texts that are printed as such. */
export const HIDDEN_IN_PICTURES = [
  'geoSafetySelectionIcon',
  'geoSafetySelectionPolygon',
  'geoSafetySelectionTapeLine',
  'geoSafetySelectionLabel',
  'geoSafetyPreviewLine',
  'geoSafetyPreviewLineUnder',
  'geoSafetyPreviewPolygonFill',
  'geoSafetyPreviewPolygonStroke',
  'geoSafetyLabel',
  'geoSafetyPolygonLabel',
]
