/**
 * Namespace URIs that the serializer declares and the tests look extension elements up by.
 */
export const GPX = 'http://www.topografix.com/GPX/1/1'
export const OR = 'http://www.openrally.org/xmlschemas/GpxExtensions/v1.0.3'
