/*
 * Turns the shapes of a body into SVG paths in one group with a common stroke, glass tinted and
 * the rest white.
 */
import { G, Path } from 'react-native-svg';
import type { Underlay } from '../../platform/sheet';
import type { Body } from './bodies';
import { SHEET, type Shape, shapesOf } from './bodyShapes';

/** A drawn vehicle. */
export const Shapes = ({ of }: { of: readonly Shape[] }) => (
  <G stroke="#5f6368" strokeWidth={2} strokeLinejoin="round" strokeLinecap="round">
    {of.map(({ path, glass }) => (
      <Path key={path} d={path} fill={glass ? '#e3eaf0' : 'white'} />
    ))}
  </G>
);

/**
 * SHEET sets the size, whichever body is drawn.
 */
export const outlineOf = (body: Body): Underlay => ({ ...SHEET, shapes: <Shapes of={shapesOf(body)} /> });
