/*
 * Describes the Roadbook menu as a constant, since it needs no inputs; what varies with the open
 * roadbook is left to rules. Small makers turn an id or label and a value into a choice that is
 * ticked when the route holds that value, and whose click sends it to the page. A mark therefore
 * changes only once the route has. Rules also settle which decimals and switches a format offers.
 */
import {
  CoordFormat,
  TrackColor,
  type Format,
  type HundredthsStyle,
  type RouteFlag,
  type Units,
} from '@/model/types'
import { isRoadRally, type Editor } from './editor'
import { commit, dispatch, routeToggle, separator, viewToggle, type MenuEntry, type Rule } from './entry'
import { roadbookToggleApplies } from './roadbookToggleApplies'

/**
 * Covers FIA Dakar as well, as any style but 'road_rally' passes.
 */
const isCrossCountry: Rule = (editor) => !isRoadRally(editor)
/**
 * An empty image string counts as no code, just as a missing one does.
 */
const hasQRCode: Rule = ({ route }) => Boolean(route.settings.customQRCodeImage)

/**
 * The click only asks for the change; the tick follows current_style and stays where it is until
 * the route itself has another format.
 */
const format = (id: string, label: string, value: Format): MenuEntry => ({
  id: `roadbook-format-${id}`,
  label,
  checked: ({ route }) => route.current_style === value,
  click: commit('openChangeFormatModal', value),
})

/** Who offers a style that not all formats have. */
const STYLE_RULES: Partial<Record<HundredthsStyle, Rule>> = {
  off: isCrossCountry,
  thousandths: isRoadRally,
  outline: isCrossCountry,
}

/** The style may come from a roadbook of another format: where it is not offered, distances have two decimals. */
function printedStyle(editor: Editor): HundredthsStyle {
  const style = editor.route.settings.hundredthsStyle
  // 'on' has no rule, so the call yields undefined and the result is 'on' all the same.
  // 'thousandths' in a cross-country roadbook gets false and reads as 'on', while 'outline' in FIA
  // Dakar gets true and stays. The setting itself is left unchanged.
  return STYLE_RULES[style]?.(editor) ? style : 'on'
}

/**
 * For 'on' the visible rule is undefined, so two decimals are offered in every format, and the
 * fallback of printedStyle always has an item to tick.
 */
const decimals = (id: string, label: string, style: HundredthsStyle): MenuEntry => ({
  id,
  label,
  visible: STYLE_RULES[style],
  checked: (editor) => printedStyle(editor) === style,
  click: commit('setHundredthsStyle', style),
})

const units = (label: string, value: Units): MenuEntry => ({
  id: `roadbook-units-${value}`,
  label,
  // A roadbook that states no units counts as metric.
  checked: ({ route }) => (route.settings.units ?? 'metric') === value,
  click: dispatch('toggleRoadbookUnits', value),
})

const coordinates = (id: string, label: string, value: CoordFormat): MenuEntry => ({
  id,
  label,
  // Where no format is set, degrees and decimal minutes are ticked.
  checked: ({ route }) => (route.settings.coordFormat ?? CoordFormat.degrees_decimal_minutes) === value,
  click: commit('toggleCoordFormat', value),
})

const trackColor = (id: string, label: string, value: TrackColor): MenuEntry => ({
  id: `roadbook-track-color-${id}`,
  label,
  // There is no default here: with no trackColor set, neither colour is ticked.
  checked: ({ route }) => route.settings.trackColor === value,
  click: commit('setTrackColor', value),
})

/** A switch that is offered only in the formats that show what it switches. */
function formatToggle(id: string, label: string, flag: RouteFlag): MenuEntry {
  // The id takes part in the decision, so it is more than a name for the item: changing it here
  // can change where the switch is offered.
  const applies: Rule = ({ route }) => roadbookToggleApplies(id, route.current_style)
  return {
    ...routeToggle(id, label, flag),
    visible: applies,
    // Replaces the checked rule from routeToggle and so must follow the spread. A flag that is
    // still on from another format gives no mark where the switch is hidden.
    checked: (editor) => applies(editor) && editor.route.settings[flag] === true,
  }
}

export const roadbookMenu: MenuEntry = {
  id: 'roadbook',
  label: 'Roadbook',
  submenu: [
    {
      label: 'Change Roadbook Format',
      submenu: [
        format('cross-country', 'Cross Country', 'cross_country'),
        format('road-rally', 'Road / Stage Rally', 'road_rally'),
        format('dakar', 'FIA Dakar', 'cross_country_dakar'),
      ],
    },
    separator,
    {
      id: 'roadbook-choose-header-image',
      label: 'Choose Header Image...',
      click: dispatch('chooseHeaderImage'),
    },
    {
      id: 'roadbook-qr-code-submenu',
      label: 'QR Code in Header',
      submenu: [
        {
          id: 'add-qr-code',
          label: 'Add',
          enabled: (editor) => !hasQRCode(editor),
          click: dispatch('chooseQRImage'),
        },
        { id: 'change-qr-code', label: 'Change', enabled: hasQRCode, click: dispatch('chooseQRImage') },
        { id: 'delete-qr-code', label: 'Delete', enabled: hasQRCode, click: dispatch('removeQRImage') },
      ],
    },
    separator,
    {
      id: 'roadbook-decimal-format-submenu',
      label: 'Decimal Format',
      submenu: [
        decimals('roadbook-decimal-off', '0,0', 'off'),
        decimals('roadbook-decimal-on', '0,00', 'on'),
        decimals('roadbook-thousandths-on', '0,000', 'thousandths'),
        decimals('roadbook-decimal-outline', 'Fade Hundredth Digit', 'outline'),
      ],
    },
    { label: 'Distance Units', submenu: [units('Metric (km)', 'metric'), units('Statute (mi)', 'statute')] },
    separator,
    {
      label: 'LAT LON Format',
      submenu: [
        coordinates('decimal-degrees', 'Decimal Degrees', CoordFormat.decimal_degrees),
        coordinates(
          'degrees-decimal-minutes',
          'Degrees and Decimal Minutes',
          CoordFormat.degrees_decimal_minutes,
        ),
      ],
    },
    separator,
    {
      label: 'Track Style',
      submenu: [
        trackColor('fia', 'FIA/FIM Blue', TrackColor.fia),
        trackColor('black', 'Black', TrackColor.black),
      ],
    },
    {
      ...routeToggle('roadbook-highlight', 'Auto-Highlight', 'showHighlight'),
      // Highlighting can be switched only while the track is black. The mark still follows
      // showHighlight, so a disabled item may be ticked.
      enabled: ({ route }) => route.settings.trackColor === TrackColor.black,
    },
    {
      ...formatToggle('roadbook-show-cap', 'Show All CAP Headings', 'showHeadings'),
      carries: ({ route }) => ({ format: route.current_style }),
    },
    formatToggle('roadbook-show-gps', 'Show All GPS Coordinates', 'showCoordinates'),
    routeToggle('roadbook-show-tick', 'Show All Distance Tick Marks', 'showDistanceTickMark'),
    routeToggle('roadbook-show-alternate-distance', 'Show Alternate Distance Units', 'showAlternateDistance'),
    formatToggle('roadbook-show-wpm-details', 'Show Control Waypoint Details', 'showControlPointDetails'),
    formatToggle('roadbook-show-wpm-ordinals', 'Show Control Waypoint Numbers', 'showControlPointOrdinals'),
    {
      ...viewToggle('roadbook-show-elevation-profile', 'Show Elevation Profile', 'showElevationProfile'),
    },
    {
      id: 'roadbook-auto-tulip-vector-only',
      label: 'Tulipwise',
      checked: ({ view }) => view.autoTulipVectorOnly,
      click: commit('toggleAutoTulipVectorOnly'),
    },
    {
      id: 'roadbook-regenerate-auto-tulips',
      label: 'Regenerate Assisted Tulips',
      click: commit('requestAutoTulipRegeneration'),
    },
  ],
}
