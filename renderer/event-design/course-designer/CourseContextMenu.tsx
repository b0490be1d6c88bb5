/*
 * Builds the context menu for a checkpoint or a route point on the course map. It also looks for
 * items of the other kind near the target and adds their actions. Deleting and clearing take
 * effect at once, while moving only starts a task that waits for a click on the map.
 */
import { useTranslation } from 'react-i18next';
import { routePointIndexesNear } from '../../domain/course/route';
import { CascadingContextMenu } from '../../grids/panels/CascadingContextMenu';
import type { ContextMenuOption } from '../../grids/panels/contextMenuOptions';
import { checkpointsNear, type CourseCheckpointDraft } from './courseDraft';
import type { MenuTarget } from './courseLayers';
import { clearCheckpointLocation, deletePoint, startTask } from './designerState';
import type { Designer } from './useCourseDesigner';

interface CourseContextMenuProps {
  designer: Designer;
  target: MenuTarget;
  onClose: () => void;
}

/**
 * Adds the divider only if something follows it, so the menu has no stray line when nothing is
 * near.
 */
const afterDivider = (options: ContextMenuOption[]): ContextMenuOption[] =>
  options.length > 0 ? [{ type: 'divider' }, ...options] : [];

/** A checkpoint pin can hide a route handle at the same place, so the menu offers the actions for both. */
export function CourseContextMenu({ designer: { state, apply }, target, onClose }: CourseContextMenuProps) {
  const { t } = useTranslation();
  const { draft } = state;
  // Indexes count from 0 but labels from 1, so index 0 reads "Move point 1".
  const ofPoint = (index: number) => [
    {
      label: t('Move point {{value}}', { value: index + 1 }),
      onClick: () => apply(startTask({ moving: index })),
    },
    { label: t('Delete point {{value}}', { value: index + 1 }), onClick: () => apply(deletePoint(index)) },
  ];
  // Uses the same placing task as a checkpoint without a location. The old location stays until
  // the task is completed.
  const move = ({ name, checkpoint_token }: CourseCheckpointDraft) => ({
    label: t('Move checkpoint {{value}}', { value: name }),
    onClick: () => apply(startTask({ placing: checkpoint_token })),
  });
  const clear = ({ name, checkpoint_token }: CourseCheckpointDraft) => ({
    label: t('Clear map location for {{value}}', { value: name }),
    onClick: () => apply(clearCheckpointLocation(checkpoint_token)),
  });

  function options(): ContextMenuOption[] {
    // The two kinds of target are told apart by this key. Without it, the target carries a
    // pointIndex.
    if ('checkpoint' in target) {
      const { checkpoint } = target;
      // A checkpoint without a location has no place to search around, so it gets only its own
      // actions.
      const near = checkpoint.location ? routePointIndexesNear(checkpoint.location, draft.routePoints) : [];
      return [move(checkpoint), ...afterDivider(near.flatMap(ofPoint)), clear(checkpoint)];
    }
    // Undefined if the route has no point at this index. The search for checkpoints is then
    // skipped.
    const point = draft.routePoints[target.pointIndex];
    const near = point ? checkpointsNear(point, draft) : [];
    return [
      ...ofPoint(target.pointIndex),
      ...afterDivider(near.flatMap((each) => [move(each), clear(each)])),
    ];
  }

  // The target doubles as the screen position at which the menu opens.
  return <CascadingContextMenu open anchorPosition={target} options={options()} onClose={onClose} />;
}
