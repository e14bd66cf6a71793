/*
 * Checks the tool in a figure's hand on a real registry and real figures, with no server or
 * renderer. The first test reads merged poses, the second follows the tool's size frame by frame.
 * Both act through the registry, so they also prove that a new model set reaches the tools.
 */
import { Scene } from 'three';
import { expect, test } from 'vitest';
import { TOOL_POSE } from '../models/toolModels';
import { createFigures } from './figures';
import { createModelRegistry } from './modelRegistry';

function stage() {
  const registry = createModelRegistry();
  const figures = createFigures({
    scene: new Scene(),
    ground: () => 0,
    registry,
    itemType: () => undefined,
    ownDevice: () => ({ nvgCode: '', nvgOn: false }),
    clock: () => 0,
  });
  figures.makePlayerMesh(1, false);
  return { registry, figures, figure: figures.meshes.get(1)!, tools: figures.tools };
}

test('saved poses lie over the built-in ones, field by field', () => {
  const { registry, tools } = stage();
  // Every plain object inherits this name; it must still count as unknown and get the can's pose.
  expect(tools.toolPoseOf('constructor')).toEqual(TOOL_POSE.can);
  registry.applyModels({
    tool: {
      can: { parts: [], carry: { pitch: 0.5 } },
      marker: { parts: [], grip: { r: [1, 2, 3] } },
      roller: { parts: [], grip: { l: [1, 2, 3] } },
      broom: { parts: [], grip: { r: [0, 0, 0], l: [0, 0, 1] } },
    },
  });
  expect(tools.toolPoseOf('can').carry).toEqual({ ...TOOL_POSE.can.carry, pitch: 0.5 });
  // A saved right grip replaces the whole grip, so the left hand lets go.
  expect(tools.toolPoseOf('marker').grip).toEqual({ r: [1, 2, 3], l: null });
  // Without a right grip the saved one is ignored.
  expect(tools.toolPoseOf('roller').grip).toEqual(TOOL_POSE.roller.grip);
  expect(tools.toolPoseOf('broom').grip.l).toEqual([0, 0, 1]);
});

test('a tool grows into the hand in 0.2 s, again with every other colour or new model', () => {
  const { registry, figures, figure, tools } = stage();
  const sizes = (code: unknown, color: unknown) => {
    tools.setPlayerTool(figure, code, color);
    figures.animateHolds(0.05);
    return figure.hold.scale.x;
  };
  // 0.05 s is a quarter of the growth: 0.5 + 0.5 · (1 − 0.75³) = 0.789.
  expect(sizes('can', '#FF0000')).toBeCloseTo(0.789, 3);
  for (let i = 0; i < 2; i++) expect(sizes('can', '#FF0000')).toBeLessThan(1);
  expect(sizes('can', '#FF0000')).toBe(1);
  expect(sizes('can', '#00ff00')).toBeCloseTo(0.789, 3);
  for (let i = 0; i < 3; i++) sizes('can', '#00ff00');
  registry.applyModels({});
  expect(sizes('can', '#00ff00')).toBeCloseTo(0.789, 3);
  sizes(undefined, 7);
  expect(figure.tool).toBeNull();
});
