/*
 * Declares I_UIContextOptionContainer without any members, under the Pending attribute.
 */
namespace Brelun.UI;

[Pending]
public interface I_UIContextOptionContainer;
