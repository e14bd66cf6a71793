import {
  AdditiveBlending,
  BufferGeometry,
  DataTexture,
  DoubleSide,
  DynamicDrawUsage,
  Float32BufferAttribute,
  InstancedBufferAttribute,
  InstancedMesh,
  LinearFilter,
  type Material,
  Matrix4,
  MeshBasicMaterial,
  type Object3D,
  SphereGeometry,
} from 'three';

const BULLET_RADIUS = 0.075;
/** Widths of a tracer's glow and of its hot core, m. */
const GLOW_W = 0.11;
const CORE_W = 0.035;
/** Width of a streak's end as a share of its head. */
const TAPER = 0.12;

/** All bullets and their streaks in three draw calls. Each frame lists them anew: `begin`, `add`, `end`. */
export interface BulletMeshes {
  /** Streaks shine brighter in the dark: `night` from 0 to 1. */
  begin(night: number): void;
  /** A bullet that flies along `yaw` and trails a streak of `tail` metres; 0: none. */
  add(x: number, y: number, z: number, yaw: number, tail: number): void;
  end(): void;
}

export function createBulletMeshes(scene: Object3D): BulletMeshes {
  const balls = createBatch(
    scene,
    new SphereGeometry(BULLET_RADIUS, 8, 8),
    new MeshBasicMaterial({ color: 0xffdd55 }),
  );
  const map = streakTexture();
  const glowMaterial = streakMaterial(map, 0xff4a1f);
  const coreMaterial = streakMaterial(map, 0xffe2b8);
  const glows = createBatch(scene, strips(GLOW_W, true), glowMaterial);
  const cores = createBatch(scene, strips(CORE_W, false), coreMaterial);
  const batches = [balls, glows, cores];
  const matrix = new Matrix4();

  return {
    begin(night) {
      for (const batch of batches) batch.begin();
      glowMaterial.opacity = 0.25 + 0.55 * night;
      coreMaterial.opacity = 0.45 + 0.55 * night;
    },
    add(x, y, z, yaw, tail) {
      balls.add(matrix.makeTranslation(x, y, z));
      if (tail <= 0) return;
      const [s, c] = [Math.sin(yaw), Math.cos(yaw)];
      matrix.set(c, 0, s * tail, x, 0, 1, 0, y, -s, 0, c * tail, z, 0, 0, 0, 1);
      glows.add(matrix);
      cores.add(matrix);
    },
    end() {
      for (const batch of batches) batch.end();
    },
  };
}

const FIRST_ROOM = 64;

/** One shape in as many places as are added between `begin` and `end`. */
function createBatch(scene: Object3D, geometry: BufferGeometry, material: Material) {
  const mesh = new InstancedMesh(geometry, material, FIRST_ROOM);
  mesh.frustumCulled = false;
  mesh.count = 0;
  scene.add(mesh);

  function grow() {
    const { array } = mesh.instanceMatrix;
    mesh.dispose();
    mesh.instanceMatrix = new InstancedBufferAttribute(new Float32Array(array.length * 2), 16);
    mesh.instanceMatrix.setUsage(DynamicDrawUsage).array.set(array);
  }

  return {
    begin() {
      mesh.count = 0;
    },
    add(matrix: Matrix4) {
      if (mesh.count === mesh.instanceMatrix.count) grow();
      mesh.setMatrixAt(mesh.count++, matrix);
    },
    end() {
      if (mesh.count > 0) mesh.instanceMatrix.needsUpdate = true;
    },
  };
}

function streakMaterial(map: DataTexture, color: number): MeshBasicMaterial {
  return new MeshBasicMaterial({
    ...{ map, color, blending: AdditiveBlending, transparent: true, depthWrite: false, fog: false },
    ...{ side: DoubleSide, forceSinglePass: true },
  });
}

/** A strip 1 m long from its head at the origin toward −z, lying flat; `upright`: with a second one on edge. */
function strips(width: number, upright: boolean): BufferGeometry {
  const head = width / 2;
  const end = head * TAPER;
  const flat = [-head, 0, 0, head, 0, 0, -end, 0, -1, end, 0, -1];
  const onEdge = [0, -head, 0, 0, head, 0, 0, -end, -1, 0, end, -1];
  const uv = [0, 1, 1, 1, 0, 0, 1, 0];
  const corners = [0, 1, 2, 1, 3, 2];
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new Float32BufferAttribute(upright ? [...flat, ...onEdge] : flat, 3));
  geometry.setAttribute('uv', new Float32BufferAttribute(upright ? [...uv, ...uv] : uv, 2));
  geometry.setIndex(upright ? [...corners, ...corners.map((corner) => corner + 4)] : corners);
  return geometry;
}

/** White, brightest at the head (the last row) and in the middle. */
function streakTexture(): DataTexture {
  const [width, height] = [16, 64];
  const pixels = new Uint8Array(width * height * 4).fill(255);
  for (let row = 0; row < height; row++) {
    for (let column = 0; column < width; column++) {
      const along = row / (height - 1);
      const across = 1 - Math.abs((column + 0.5) / (width / 2) - 1);
      pixels[(row * width + column) * 4 + 3] = Math.round(255 * along ** 1.6 * across ** 1.2);
    }
  }
  const texture = new DataTexture(pixels, width, height);
  texture.magFilter = texture.minFilter = LinearFilter;
  texture.needsUpdate = true;
  return texture;
}
