import { Bar, Button } from '../ui/controls';
import { buttonsOf, conditionOf, type GarageButton, type GarageVehicle, placeOf } from './garage';
import styles from './garageView.module.css';

interface GarageProps {
  /** The workshop has a place for vehicles. */
  hasZone: boolean;
  vehicles: readonly GarageVehicle[];
  money: number;
  /** Since the dialog came, s. */
  passed: number;
  onWish(vehicle: GarageVehicle, wish: NonNullable<GarageButton['wish']>): void;
}

export function Garage({ hasZone, vehicles, money, passed, onWish }: GarageProps) {
  return (
    <>
      <p class={styles.greeting}>
        Willkommen in der Werkstatt! Ich repariere dein Fahrzeug, wenn es hier in der Garage steht. Holen kann
        ich es dir auch von weiter weg: entweder du wartest kurz, oder du zahlst für sofort.
      </p>
      {!hasZone && (
        <p class={styles.note}>
          <b>Keine Garage</b>
          Zu dieser Werkstatt gehört keine Garagen-Zone. (World Builder: Marker → Garagen-Zone)
        </p>
      )}
      {hasZone && vehicles.length === 0 && (
        <p class={styles.note}>
          <b>Kein Fahrzeug</b>
          Du hast kein Fahrzeug dabei und keines abgestellt.
        </p>
      )}
      {vehicles.map((vehicle) => {
        const { share, color, text } = conditionOf(vehicle);
        return (
          <article key={vehicle.id} class={styles.card} data-vehicle={vehicle.id}>
            <h3>
              {vehicle.name}
              <span>{placeOf(vehicle)}</span>
            </h3>
            <Bar share={share} color={color} />
            <p>{text}</p>
            <div class={styles.buttons}>
              {buttonsOf(vehicle, money, passed).map(({ key, text: label, main, wish }) => (
                <Button
                  // A button that takes the place of another must not take its focus: Enter may be pressed twice.
                  key={key}
                  kind={main ? 'main' : undefined}
                  disabled={!wish}
                  onClick={() => wish && onWish(vehicle, wish)}
                >
                  {label}
                </Button>
              ))}
            </div>
          </article>
        );
      })}
    </>
  );
}
