/*
 * Describes how a waypoint's safety record and the lists of safety items are read. The tables
 * group members by the form they share, with `alike` spreading one form over many names.
 * `safetyItems` runs each entry through `safetyItem`, drops icons without a picture and sees to it
 * that the rest have an `eId`.
 */
import type { Fields } from '@/utils/data/unknownFields'
import { keyword, list, number, orNull, record, text, words, type Form } from './forms'

/**
 * `alike(number, 'lat', 'lng')` gives `{ lat: number, lng: number }`. The results are spread into
 * one record, so a name listed twice would take the later form.
 */
const alike = (form: Form, ...names: string[]) => Object.fromEntries(names.map((name) => [name, form]))

/** A post's record, with the itinerary's own texts for the waypoint. */
export const safetyData = record({
  ...alike(words, 'postNumber', 'postName', 'notes', 'stageCustomText'),
  ...alike(text, 'approachSpeed', 'spectatorsExpected', 'radioType', 'dataType'),
  ...alike(number, 'predictedMarshals', 'signalStrength'),
  ...alike(orNull(number), 'dssCustomSpeed', 'dssBufferMinutes'),
  ...alike(words, 'customLocation', 'customControlId', 'dssCustomLocation', 'dssCustomControlId'),
  ...alike(orNull(text), 'customAllotedTime', 'customEstimatedTime', 'customMaxTime'),
  ...alike(orNull(text), 'customFirstCarDue', 'customFirstBikeDue'),
  ...alike(text, 'postNameRefuel', 'postNameRemoteService', 'postNameNZ', 'postNameDT', 'postNameASS'),
  covers: list(text),
  printFrame: record({
    ...alike(number, 'lat', 'lon', 'zoom', 'bearing', 'pitch', 'scale', 'side'),
    square: record(alike(number, 'left', 'top', 'side', 'width', 'height'), 'left', 'top', 'side'),
  }),
})

/**
 * Shared by an item and its `coordinates`. The second name is `lng` here, but `lon` in
 * `printFrame`.
 */
const position = alike(number, 'lat', 'lng')

const safetyItem = record(
  {
    ...position,
    ...alike(text, 'eId', 'fillColor', 'strokeColor', 'iconSrc'),
    ...alike(words, 'name', 'text', 'iconName'),
    ...alike(keyword, 'type', 'category', 'iconId', 'roadbookIconId', 'kind', 'variant'),
    ...alike(number, 'rotation', 'scale', 'strokeWidth'),
    coordinates: list(record(position, 'lat', 'lng')),
    contact: record(alike(words, 'name', 'callSign', 'phone', 'whatsapp', 'email')),
    spectatorArea: record({
      ...alike(words, 'postNumber', 'explanatoryNotes'),
      ...alike(keyword, 'tapingRequirement', 'barrierRequirement'),
      ...alike(number, 'predictedMarshalCount', 'heightM', 'radioPointDistance'),
    }),
  },
  'type',
)

/** An icon that names no picture is nothing. The map and the plan know each item by its identity. */
export const safetyItems = list((value, reading) => {
  const item = safetyItem(value, reading) as Fields | undefined
  // Only items of type `icon` need an `iconId`; areas, lines or texts pass without one.
  if (!item || (item.type === 'icon' && !item.iconId)) return undefined
  // An empty identity is replaced like a missing one, and a stored one stays. The new one is
  // random, so it differs each time the same file is read.
  item.eId ||= crypto.randomUUID()
  return item
})
