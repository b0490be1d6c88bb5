import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import { formatTimeTrialGap } from '../../domain/formats/gaps';
import { SpeedIcon } from './cellIcons';
import { sectorName, trimmedText } from './cellParts';
import type { ColumnFactoryOptions, ComputedColumn } from './columnModel';
import type { LapFields, LapsRaceFields } from './columnRows';

export function lapColumns(options: ColumnFactoryOptions): ComputedColumn<LapsRaceFields>[] {
  const { t, lapNumbers = [] } = options;
  return lapNumbers.map((number) => {
    const lapOf = (row: LapsRaceFields) => row.laps?.find((lap) => lap?.lap_no === number);
    return {
      field: `lap_${number}`,
      headerName: t('Lap {{lap}}', { lap: number }),
      type: 'string',
      minWidth: 95,
      maxWidth: 180,
      align: 'center',
      headerAlign: 'center',
      hideable: false,
      groupable: false,
      valueGetter: () => '',
      renderCell: ({ row }) => {
        const lap = lapOf(row);
        const color = lap ? lapColor(row, lap, options) : undefined;
        return <strong style={{ color }}>{timeText(lap?.lap_time_millis, options)}</strong>;
      },
      renderTooltip: (row) => {
        const lap = lapOf(row);
        return lap && <LapDetails row={row} lap={lap} options={options} />;
      },
    };
  });
}

const timeText = (millis: number | null | undefined, { timekeeping }: ColumnFactoryOptions) =>
  formatRaceTime(timekeeping, millis ?? NaN);

function lapColor(row: LapsRaceFields, lap: LapFields, { theme }: ColumnFactoryOptions): string {
  const { fastestLap, normalLap } = theme.palette.ttRaceColors;
  return row.fastest_lap_no === lap.lap_no ? fastestLap : normalLap;
}

interface LapDetailsProps {
  row: LapsRaceFields;
  lap: LapFields;
  options: ColumnFactoryOptions;
}

function detailsOf({ row, lap, options }: LapDetailsProps) {
  const { t, timekeeping } = options;
  /** The gap in this lap, or the participant's current gap if the lap has none. */
  const gapText = (own?: number | null, millis?: number | null, laps?: number | null) =>
    (own ?? -1) >= 0
      ? formatTimeTrialGap(own, null, timekeeping)
      : formatTimeTrialGap(millis, laps, timekeeping);
  const { accumulated_time_millis: accumulated } = lap;
  const details = [
    [t('Accumulated:'), (accumulated ?? -1) >= 0 ? timeText(accumulated, options) : ''],
    [t('Pace:'), trimmedText(lap.lap_pace)],
    [t('Rank:'), lap.lap_rank ?? ''],
    [t('Position Change:'), lap.position_change ?? ''],
    [t('Interval:'), gapText(lap.interval_millis, row.lapIntervalMillis, row.lapIntervalLaps)],
    [t('Gap:'), gapText(lap.gap_millis, row.lapGapMillis, row.lapGapLaps)],
  ];
  return details.filter(([, value]) => value !== '');
}

function LapDetails(props: LapDetailsProps) {
  const { row, lap, options } = props;
  const { t } = options;
  const name = [row.name, row.lastname].filter(Boolean).join(' ');
  const color = lapColor(row, lap, options);
  const sectors = lap.sectors?.filter((sector) => sector != null);
  return (
    <div className="tvk-lap-details">
      <strong style={{ fontSize: 16 }}>{[row.bib && `#${row.bib}`, name].filter(Boolean).join(' - ')}</strong>
      {row.participant_status && <div>[{t(row.participant_status)}]</div>}
      <strong style={{ color }}>
        {t('Lap {{lap}}', { lap: lap.lap_no })}: {timeText(lap.lap_time_millis, options)}
      </strong>
      {row.fastest_lap_no === lap.lap_no && (
        <small className="tvk-line" style={{ color, textTransform: 'uppercase' }}>
          <SpeedIcon size={14} />
          {t('Best Lap')}
        </small>
      )}
      {detailsOf(props).map(([label, value]) => (
        <div key={label}>
          {label} <strong>{value}</strong>
        </div>
      ))}
      {sectors && (
        <>
          <strong>{t('Sectors')}</strong>
          <ul>
            {sectors.map((sector, index) => (
              <li key={index}>
                {sectorName(sector, index, t)}:{' '}
                <strong>{timeText(sector.sector_time_millis, options)}</strong>
              </li>
            ))}
          </ul>
        </>
      )}
    </div>
  );
}
