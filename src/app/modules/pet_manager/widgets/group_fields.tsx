/*
 * Shows and edits the details of a group: its name, its introduction and whether its messages are
 * muted. `memberOf` turns an entry of the server's list into what `MemberStrip` draws, and
 * `SaveButton` follows the state of the action it is given. Nothing here keeps state: the texts
 * live in the controllers of the `GroupForm`, and a tap on the switch is only reported through
 * `onMute`.
 */
import { observer } from 'mobx-react-lite';
import { countCharacters } from '@/app/core/utils/characters';
import type { Json } from '@/app/core/utils/json_value';
import type { Once } from '@/app/core/utils/once';
import { textRule } from '@/app/core/utils/readers';
import type { TextController } from '@/app/core/widgets/element/text_controller';
import { TextField } from '@/app/core/widgets/element/text_field';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { Switch } from '@/app/core/widgets/switch';
import { publicName } from '@/app/data/models/user_info_model';
import small from '@/assets/images/pet/ic_mascot_small.webp';
import type { GroupForm } from '../controllers/group_form';
import css from './group_fields.module.css';

interface Member {
  id: string;
  name: string;
  avatar: string;
}

const text = textRule({ pick: 'filled' });

/** Somebody in a group, as the server lists them. */
export const memberOf = (json: Json): Member => ({
  id: text('id', 'userId', 'ownerId')(json),
  name:
    publicName(text('nickName', 'nickname', 'name', 'userName', 'friendName', 'phone', 'id'))(json) || '成员',
  avatar: text('avatar', 'avatarUrl', 'headUrl', 'headImage')(json),
});

export const MemberStrip = ({ members }: { members: Member[] }) => (
  <ul className={css.members}>
    {members.map(({ id, name, avatar }) => (
      <li key={id}>
        <FallbackPicture className="face" src={avatar} fallback={small} />
        <span className="cut">{name}</span>
      </li>
    ))}
  </ul>
);

/**
 * `save` tells by `isRunning` whether to lock the button and show `busyText`, so the button needs
 * no flag of its own. It is called through an arrow function because it takes no arguments and
 * would otherwise get the click event.
 */
export const SaveButton = observer(function SaveButton({
  save,
  busyText,
}: {
  save: Once<[], unknown>;
  busyText: string;
}) {
  return (
    <button
      type="button"
      className={css.save}
      data-deliberate
      disabled={save.isRunning}
      onClick={() => save()}
    >
      {save.isRunning ? busyText : '保存'}
    </button>
  );
});

interface Props {
  form: GroupForm;
  canEdit: boolean;
  /**
   * Gets the state the resident wants. The switch shows `form.isMuted`, which this component
   * doesn't change itself.
   */
  onMute: (isMuted: boolean) => void;
}

export const GroupFields = observer(function GroupFields({ form, canEdit, onMute }: Props) {
  return (
    <>
      <Field
        label="群名称"
        controller={form.name}
        hintText={canEdit ? '请输入群名称' : ''}
        maxLength={24}
        canEdit={canEdit}
      />
      <Field
        label="群介绍"
        controller={form.notice}
        hintText={canEdit ? '简单介绍下群内讨论的话题，希望大家都能加入群聊' : ''}
        maxLength={100}
        lines={4}
        canEdit={canEdit}
      />
      <div className={css.mute}>
        群消息免打扰
        <Switch label="群消息免打扰" checked={form.isMuted} onChange={onMute} />
      </div>
    </>
  );
});

interface FieldProps {
  label: string;
  controller: TextController;
  hintText: string;
  maxLength: number;
  lines?: number;
  canEdit: boolean;
}

/**
 * Everything except `label` and `canEdit` goes on to `TextField` unchanged. `data-required`
 * becomes undefined for readers, since React would write false as the text "false" and the
 * attribute would still be there. Five characters in the name read as 5/24.
 */
const Field = observer(function Field({ label, canEdit, ...field }: FieldProps) {
  return (
    <section className={css.field} data-required={canEdit || undefined}>
      <h2>{label}</h2>
      <div>
        <TextField {...field} label={label} readOnly={!canEdit} />
      </div>
      <small className="num">
        {countCharacters(field.controller.text)}/{field.maxLength}
      </small>
    </section>
  );
});
